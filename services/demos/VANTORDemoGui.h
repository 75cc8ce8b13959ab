#pragma once

#include "services/demos/TestPanel.h"

enum class BannerPosition;

/// The ad bridge's test panel, in the scene "VANTORDemo": a button for each operation, on the placement that the
/// tester types in.
class VANTORDemoGui : public Engine::Component {
protected:
    void OnAwake() override;

private:
    static constexpr float space = 20;
    static constexpr float btnHeight = 80;

    void OnFrame(float deltaTime) override;
    void BuildPanel();
    void OnIdChanged(const std::string& text);
    void SelectPosition(int index);
    BannerPosition Position() const;
    /// The placement and the position, as the banners' log lines end.
    std::string BannerText() const;

    void LoadAd();
    void TellWhetherLoaded();
    void DisplayAd();
    void DisplayBanner();
    void HideBanner();
    void LoadBanner();
    void AskBannerHeight();
    void AskEcpm();

    std::string inputAdSpaceId;
    /// 0 is the top, 1 the bottom.
    int bannerPosition = 1;

    TestPanel m_Panel;
    Engine::Handle<Engine::TextField> m_IdField;
    std::array<Engine::Handle<Engine::Toggle>, 2> m_Positions;
    std::vector<Engine::Handle<Engine::RectTransform>> m_Buttons;
};
