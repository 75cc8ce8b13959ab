/*
 * Feeds a recycling list from a script module. The list asks the panel for the count, the sizes
 * and the cells, and the panel passes each request to a module function by name; scrolling and
 * cell events take the same way. A cell remembers its panel, and sends a refresh back through it
 * to the module.
 */
#include "shell/script/VellumLuaBehaviour.h"

#include "engine/core/Describe.h"

#include <cmath>

using namespace Engine;

void VellumLuaBehaviour::Describe(TypeBuilder<VellumLuaBehaviour>& type) {
    type.Base<LuaBehaviour>()
        .Field("scroller", &VellumLuaBehaviour::scroller)
        .Method("GetCellView", &VellumLuaBehaviour::GetCellView)
        .Method("GetCellViewSize", &VellumLuaBehaviour::GetCellViewSize)
        .Method("GetNumberOfCells", &VellumLuaBehaviour::GetNumberOfCells)
        .Method("RefreshOneCell", &VellumLuaBehaviour::RefreshOneCell);
}

void VellumLuaBehaviour::OnOpen() {
    // The source and the callbacks are in place before the base class opens the panel. The
    // scroller must have been assigned by then.
    scroller->SetSource(this);
    scroller->Scrolled = {this, &VellumLuaBehaviour::OnScrolled};
    scroller->CellMade = {this, &VellumLuaBehaviour::OnCellMade};
    scroller->CellReused = {this, &VellumLuaBehaviour::OnCellReused};
    LuaBehaviour::OnOpen();
}

int VellumLuaBehaviour::GetNumberOfCells(ListView& list) {
    const auto count = ValueAs<std::optional<double>>(CallModule(".GetNumberOfCells", list));
    // A fractional count is cut towards zero, so 7.9 gives 7 cells.
    return ValueAs<int>(std::trunc(count.value_or(0)));
}

float VellumLuaBehaviour::GetCellViewSize(ListView& list, int dataIndex) {
    return ValueAs<std::optional<float>>(CallModule(".GetCellViewSize", list, dataIndex + 1)).value_or(0);
}

ListCell* VellumLuaBehaviour::GetCellView(ListView& list, int dataIndex, int cellIndex) {
    // Looked up apart from the call, so that a missing function yields no cell, while a wrong
    // answer from an existing one throws.
    const ScriptFunctionPtr getTemplate = ModuleFunction(".GetCellView");
    if (!getTemplate)
        return nullptr;
    const Value answer = getTemplate->Call(list, dataIndex + 1, cellIndex);
    VellumCellLuaBehaviour* cellTemplate = nullptr;
    if (!TryValueAs(answer, cellTemplate) || !cellTemplate)
        throw ScriptError(LuaPath + ": GetCellView answered " + answer.ToString() + ", no VellumCellLuaBehaviour");

    // The cast relies on the list answering a cell of the template's own class.
    const Handle cell = &static_cast<VellumCellLuaBehaviour&>(list.GetCellView(*cellTemplate));
    cell->GetObject().SetName("Cell " + std::to_string(dataIndex + 1));
    // Set before the script fills the cell, so that a refresh requested during the filling already
    // reaches this panel.
    cell->parentBehaviour = this;
    CallModule(".SetCellData", list, dataIndex + 1, cellIndex, cell->GetTransform());
    return cell.Get();
}

void VellumLuaBehaviour::RefreshOneCell(Transform* trans) {
    CallModule(".RefreshOneCell", trans);
}

void VellumLuaBehaviour::OnScrolled(ListView& list, Vec2 value, float scrollPosition) {
    CallModule(".ScrollerScrolledDelegate", list, value, scrollPosition);
}

void VellumLuaBehaviour::OnCellMade(ListView& list, ListCell& cell) {
    CallModule(".CellViewInstantiated", list, cell);
}

void VellumLuaBehaviour::OnCellReused(ListView& list, ListCell& cell) {
    CallModule(".CellViewReused", list, cell);
}

void VellumCellLuaBehaviour::Describe(TypeBuilder<VellumCellLuaBehaviour>& type) {
    type.Base<ListCell>().Field("parentBehaviour", &VellumCellLuaBehaviour::parentBehaviour);
}

void VellumCellLuaBehaviour::RefreshCellView() {
    // A cell that no panel has handed out yet ignores the refresh.
    if (parentBehaviour)
        parentBehaviour->RefreshOneCell(&GetTransform());
}
