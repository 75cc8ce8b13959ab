#pragma once

#include "battle/state/ReviveHistory.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "presentation/dialogs/PausingDialog.h"

/// Offers two kinds of revive when the last tank has fallen. It takes no payment: the server does, on the battle's
/// report, so the player must be able to afford all revives of the run together.
class UIRebornPlayerDialog final : public PausingDialog, public ReviveHistory {
public:
    static void Describe(Engine::TypeBuilder<UIRebornPlayerDialog>& type);

    /// The diamonds for the run's revives so far.
    static int OwedCost();
    /// The same with one more of that kind.
    static int GetCurrentNeedCost(int kind);
    /// After the run's discount, rounded up.
    static int GetReviveSalePrice(int originPrice);

    void OnOpen() override;

    void ClickLeft();
    void ClickProps();
    void CloseClick();
    void SetTimeCount();
    void MoneyChange();

private:
    void OnEnable() override;
    void OnDisable() override;

    void ShowPrices();
    void OfferCoin();
    void StopCountDown();
    /// When it can't, the shop opens.
    bool CanPay(int kind);
    void Revive(int kind);

    /// Counts the seconds down.
    int Num = 0;
    bool canClickBack = false;
    /// A revive coin pays for the left button.
    bool useFuhuobi = false;

    // Set by the template.
    Engine::Handle<Engine::Text> m_leftIngotText, m_IngotText, totalIngotText, m_CountText;
    Engine::Handle<Engine::Image> m_leftIngotIcon;
    std::vector<Engine::Handle<Engine::SceneObject>> hiddenObjWhenTimeOut;
};

/// Sounds the count-down when its object is made.
class PlayRebornTextSound final : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<PlayRebornTextSound>& type);

private:
    void OnAwake() override;
};
