#pragma once

#include "engine/ui/ListView.h"
#include "shell/script/LuaBehaviour.h"

/// A script panel whose module also fills a recycling list. Scripts get data indices from 1, cell indices from 0.
class VellumLuaBehaviour final : public LuaBehaviour, public Engine::ListSource {
public:
    static void Describe(Engine::TypeBuilder<VellumLuaBehaviour>& type);

    Engine::Handle<Engine::ListView> scroller;

    void OnOpen() override;

    /// These two answer 0 when the module lacks their function.
    int GetNumberOfCells(Engine::ListView& list) override;
    float GetCellViewSize(Engine::ListView& list, int dataIndex) override;
    /// ".GetCellView" answers the template, which must carry a `VellumCellLuaBehaviour`; ".SetCellData" fills the cell.
    Engine::ListCell* GetCellView(Engine::ListView& list, int dataIndex, int cellIndex) override;
    void RefreshOneCell(Engine::Transform* trans);

private:
    void OnScrolled(Engine::ListView& list, Engine::Vec2 value, float scrollPosition);
    void OnCellMade(Engine::ListView& list, Engine::ListCell& cell);
    void OnCellReused(Engine::ListView& list, Engine::ListCell& cell);
};

/// A cell of such a list.
class VellumCellLuaBehaviour final : public Engine::ListCell {
public:
    static void Describe(Engine::TypeBuilder<VellumCellLuaBehaviour>& type);

    /// The panel that handed it out last.
    Engine::Handle<VellumLuaBehaviour> parentBehaviour;

    void RefreshCellView() override;
};
