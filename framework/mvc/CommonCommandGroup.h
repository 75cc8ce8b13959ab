/*
 * Declares a command group that is built from a command channel and the controller, model and view
 * centers, next to a struct of command names. The constructor takes all four by reference, so they
 * must exist before the group does.
 */
#pragma once

#include "framework/commands/BaseCommandGroup.h"

namespace LumoFramework {

/// The bindings that every application gets: loading assets, the scene-object pools, the directory of views.
class CommonCommandGroup : public BaseCommandGroup {
public:
    CommonCommandGroup(BaseCommandChannel& channel, BaseControllerCenter& controlCenter, BaseModelCenter& modelCenter,
                       BaseViewCenter& viewCenter);
};

// The members are `static constexpr` and therefore implicitly inline, so they need no definition
// in a source file. As arrays they count their terminating zero: `sizeof(ADD_PANEL)` is 9 for
// eight letters.
struct CommonCommandConst {
    static constexpr char GET_BUSINESS_OBJECT[] = "getBusinessObject";
    static constexpr char ADD_PANEL[] = "addPanel";
    static constexpr char PRELOAD_ASSET_OBJECT[] = "preloadAssetObject";
    static constexpr char GET_ASSET_OBJECT[] = "getAssetObject";
    static constexpr char DESTROY_ASSET_OBJECT[] = "destroyAssetObject";
    static constexpr char GET_ASSET_POOL_OBJECT[] = "getAssetPoolObject";
    static constexpr char PLAY_BGM[] = "playBGM";
    static constexpr char PLAY_SFX[] = "playSFX";
    static constexpr char BGM_ENABLE[] = "bgmEnable";
    static constexpr char SFX_ENABLE[] = "sfxEnable";
    static constexpr char PAUSE_BGM[] = "pauseBGM";
};

} // namespace LumoFramework
