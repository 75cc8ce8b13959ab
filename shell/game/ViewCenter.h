#pragma once

#include "framework/mvc/BaseViewCenter.h"

/// The game's view centre.
class ViewCenter : public LumoFramework::BaseViewCenter {
public:
    using BaseViewCenter::BaseViewCenter;
};
