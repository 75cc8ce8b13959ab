/*
 * Feeds a list view with numbered entries and passes a share or a visibility on to a set of
 * gauges. The list asks this object, its source, for the count, the sizes and the cells.
 */
#include "app/demos/WidgetsDemo.h"

#include "engine/core/Describe.h"
#include "engine/ui/Text.h"

#include <fmt/core.h>

using namespace Engine;

void WidgetsDemo::Describe(TypeBuilder<WidgetsDemo>& type) {
    type.Base<Component>()
        .Field("Cell", &WidgetsDemo::m_Cell)
        .Field("Gauges", &WidgetsDemo::m_Gauges)
        .Method("ShowShare", &WidgetsDemo::ShowShare)
        .Method("ShowGauges", &WidgetsDemo::ShowGauges);
}

void WidgetsDemo::OnStart() {
    Handle(GetComponent<ListView>())->SetSource(this);
}

// Asks the list for a cell made from the m_Cell prototype and writes its text anew on each call,
// so the cell needn't remember an entry. Indices start at 0 and labels at 1: index 41 reads "Entry
// 42".
ListCell* WidgetsDemo::GetCellView(ListView& list, int dataIndex, int) {
    ListCell& cell = list.GetCellView(*m_Cell);
    cell.GetObject().GetComponentInChildren<Text>()->SetText(fmt::format("Entry <#3590E6>{0}</color>", dataIndex + 1));
    return &cell;
}

void WidgetsDemo::ShowShare(float share) {
    for (const Handle<Image>& gauge : m_Gauges)
        gauge->SetFillAmount(share);
}

void WidgetsDemo::ShowGauges(bool shown) {
    for (const Handle<Image>& gauge : m_Gauges)
        gauge->GetObject().SetActive(shown);
}
