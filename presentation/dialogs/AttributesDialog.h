#pragma once

#include "engine/ui/Text.h"
#include "framework/ui/UIView.h"
#include "presentation/dialogs/PausingDialog.h"

/// A row of the attribute list, with the children "name" and "value". It may lack either.
class AttributeItemBase final : public LumoFramework::UIView {
public:
    static void Describe(Engine::TypeBuilder<AttributeItemBase>& type);

    void Init();
    void SetData(std::string_view nameString, std::string_view valueString);

private:
    bool m_IsInit = false;
    Engine::Handle<Engine::Text> m_AttrNameTextPro, m_AttrValueTextPro;
};

/// Five totals of the steered tank, as they are at the opening.
class AttributesDialog final : public PausingDialog {
public:
    static void Describe(Engine::TypeBuilder<AttributesDialog>& type);

    void OnOpen() override;

    void ClickClose();

private:
    // Set by the template.
    Engine::Handle<Engine::Transform> m_MainAttrList, m_RowTemplate;
};
