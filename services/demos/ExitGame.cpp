/*
 * Decides by m_FadeStart alone what the back key does: while it is empty a press starts the fade,
 * while it is set a press quits.
 */
#include "services/demos/ExitGame.h"

#include "engine/core/Describe.h"
#include "engine/core/System.h"
#include "engine/core/Time.h"
#include "engine/window/Input.h"

using namespace Engine;

void ExitGame::Describe(TypeBuilder<ExitGame>& type) {
    type.Base<Component>().Field("fadingSpeed", &ExitGame::fadingSpeed);
}

void ExitGame::OnStart() {
    m_Text = GetComponent<Text>();
    m_Text->SetFontSize(27);
    m_Text->SetText("再次按下返回键退出游戏"); // "press the back key again to leave the game"
    // Read before the text is hidden; afterwards it would be 0, and the hint could never appear.
    m_OwnAlpha = m_Text->Alpha();
    m_Text->SetAlpha(0);
}

void ExitGame::OnFrame(float) {
    if (Input::WasBackPressed()) {
        if (m_FadeStart)
            System::Quit();
        else
            m_FadeStart = Time::GameTime();
    }
    if (!m_FadeStart)
        return;
    // With an own alpha of 1 and a speed of 0.5 this is reached after about 1.98 seconds; the
    // negative values of a late frame end the fade too.
    constexpr float Invisible = 2.0f / 255;
    const float alpha = m_OwnAlpha * (1 - (Time::GameTime() - *m_FadeStart) * fadingSpeed);
    m_Text->SetAlpha(alpha < Invisible ? 0 : alpha);
    if (alpha < Invisible)
        m_FadeStart.reset();
}
