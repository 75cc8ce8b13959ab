#pragma once

#include "engine/scene/Component.h"

/// Does nothing: some panels' templates carry it.
class UIIphoneXAdjust : public Engine::Component {
public:
    float sizeDelta = 0;
};
