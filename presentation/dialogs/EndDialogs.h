#pragma once

#include "presentation/dialogs/PausingDialog.h"
#include "protocol/Messages.h"
#include "protocol/Stage.pb.h"

/// The answer to a battle report, as scripts hand it to the result dialog: `BattleReportResult.Parse(bytes)`.
struct ScriptBattleReport : Engine::Object {
    static void Describe(Engine::TypeBuilder<ScriptBattleReport>& type);

    Protocol::BattleReportResult Message;
};

/// Asks before a battle is left unfinished.
class EnsureReturnHome final : public PausingDialog {
public:
    static void Describe(Engine::TypeBuilder<EnsureReturnHome>& type);

    void ClickSure();
    void ClickCancel();
};

/// A won battle. Data: the server's `BattleReportResult`. It makes an item for each reward, which the scripts fill.
class UIGameResultDialog final : public LumoFramework::UIBase {
public:
    static void Describe(Engine::TypeBuilder<UIGameResultDialog>& type);

    void SetData(const Engine::ValueList& objs) override;
    void MakeItemContent(const google::protobuf::RepeatedPtrField<Protocol::RewardInfo>& rewards);

    void ClickReward();
    void ClickVideo();

private:
    // Set by the template.
    Engine::Handle<Engine::Transform> itemOrgin, ItemContent;
};

/// A lost battle.
class UIGameDefeatedDialog final : public PausingDialog {
public:
    static void Describe(Engine::TypeBuilder<UIGameDefeatedDialog>& type);

    void ClickToClose();
};

/// Resumes a saved run, in the cleared level before the unfinished one, or drops it.
class ContinueGameDialog final : public PausingDialog {
public:
    static void Describe(Engine::TypeBuilder<ContinueGameDialog>& type);

    void ClickSure();
    void ClickCancel();
    void SetCancelCallback(const Engine::Action& callback);

private:
    Engine::Action m_CancelCallback;
};
