#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"

/// The scene "widgets": the source of its list of a thousand entries. All else there is bound by the template.
class WidgetsDemo : public Engine::Component, public Engine::ListSource {
public:
    static void Describe(Engine::TypeBuilder<WidgetsDemo>& type);

private:
    void OnStart() override;
    int GetNumberOfCells(Engine::ListView&) override { return 1000; }
    float GetCellViewSize(Engine::ListView&, int dataIndex) override { return dataIndex % 5 == 0 ? 110 : 76; }
    Engine::ListCell* GetCellView(Engine::ListView& list, int dataIndex, int cellIndex) override;
    void ShowShare(float share);
    void ShowGauges(bool shown);

    Engine::Handle<Engine::ListCell> m_Cell;
    std::vector<Engine::Handle<Engine::Image>> m_Gauges;
};
