/*
 * Carries out sound signals on the injector's `SoundManager`. Commands that name a sound go
 * through `WithClip`, which keeps the arguments in a payload while the clip loads and calls the
 * manager afterwards. Effects and loops pass `WithRowAndClip` first, which adds the mixer group
 * and spatial blend from the sound table. Pauses, toggles, the loop volume and the stop of the
 * music need no clip and act at once.
 */
#include "framework/sound/SoundCommands.h"

#include "framework/mvc/BaseModelCenter.h"
#include "framework/mvc/PendingLoad.h"
#include "framework/sound/ISoundTable.h"
#include "framework/sound/SoundManager.h"
#include "framework/sound/SoundSignals.h"

namespace LumoFramework {

using namespace Engine;

namespace {

using Clip = SoundManager::Clip;
using Text = const std::string&;

SoundManager& Sounds() {
    return InjectorFactory::Get<SoundManager>();
}

/// The sound's row; without one, or before the tables are loaded, the default output and a flat sound.
ISoundTable::Row RowOf(std::string_view name) {
    // The model centre may not exist yet and the table may not be loaded; either case ends in a
    // default row, so a sound still plays.
    const auto* models = InjectorFactory::Find<BaseModelCenter>();
    const auto* table = models ? models->DataMgr().GetBusinessData<ISoundTable>(ISoundTable::DataId) : nullptr;
    return table ? table->FindSound(name).value_or(ISoundTable::Row()) : ISoundTable::Row();
}

/// Loads the clip that the first of the arguments names, then calls `Play`, which can't capture anything, with the clip
/// and the arguments.
template <class Tuple, class Play>
void WithClip(const Payload& arguments, Play) {
    // Captures nothing: the arguments come back as `kept`, and `Play` is made anew from its type.
    // So the callback doesn't depend on the command that asked for the clip. An asset that is no
    // `AudioClip` arrives as a null clip.
    const auto onLoaded = [](const Payload& kept, const std::shared_ptr<Asset>& asset) {
        std::apply([&](const auto&... args) { Play()(std::dynamic_pointer_cast<AudioClip>(asset), args...); },
                   kept.As<Tuple>());
    };
    PendingLoad::Request(std::get<0>(arguments.As<Tuple>()), TypeOf<AudioClip>(), true, arguments, onLoaded);
}

/// `WithClip`, with the group and the blend of the sound's row put in after its name.
template <class... More, class Play>
void WithRowAndClip(const std::tuple<std::string, More...>& arguments, Play play) {
    using Kept = std::tuple<std::string, std::string, float, More...>;
    // The row is read when the command runs, before the clip is loaded. Its group name is only a
    // view into the table; `Of` copies it into a string of the payload, which stays valid during
    // the load.
    const auto withRow = [](Text name, const More&... more) {
        const auto [group, blend] = RowOf(name);
        return Payload::Of<Kept>(name, group, blend, more...);
    };
    WithClip<Kept>(std::apply(withRow, arguments), play);
}

} // namespace

void PlayBgmCommand::Execute() {
    WithClip<PlayBGMSignal::Tuple>(Data(), [](const Clip& clip, Text name) { Sounds().PlayBGM(name, clip); });
}

void StopBgmCommand::Execute() {
    Sounds().StopBGM();
}

// With music off the request is dropped before anything is loaded, unlike `PlayBgmCommand`, which
// still sets up its track and leaves it paused.
void ChangeBgmCommand::Execute() {
    if (Sounds().BgmEnable())
        WithClip<ChangeBGMSignal::Tuple>(Data(), [](const Clip& clip, Text name) { Sounds().ChangeBGM(name, clip); });
}

void PauseBgmCommand::Execute() {
    // A firing without arguments means pause, so the count is tested before the flag is read; true
    // pauses too, and false resumes.
    if (Data().Count() == 0 || std::get<0>(Arguments<PauseBGMSignal>()))
        Sounds().BgmPause();
    else
        Sounds().BgmUnPause();
}

void ToggleBgmCommand::Execute() {
    const auto& [on] = Arguments<ToggleBGMSignal>();
    Sounds().SetBgmEnable(on);
}

void PlaySfxCommand::Execute() {
    WithRowAndClip(Arguments<PlaySFXSignal>(), [](const Clip& clip, Text name, Text group, float blend) {
        Sounds().PlaySFX(name, clip, group, blend);
    });
}

void PlaySfxFreeCommand::Execute() {
    WithRowAndClip(Arguments<PlaySFXFreeSignal>(), [](const Clip& clip, Text name, Text group, float blend) {
        Sounds().PlaySFXFree(name, clip, group, blend);
    });
}

void PlaySFXByVolumeCommand::Execute() {
    // The row's group and blend sit right after the name, so the volume comes last here, while the
    // manager takes it before them.
    WithRowAndClip(Arguments<PlaySFXByVolumeSignal>(),
                   [](const Clip& clip, Text name, Text group, float blend, float volume) {
                       Sounds().PlaySFXByVolume(name, clip, volume, group, blend);
                   });
}

void PlaySfxAtPointCommand::Execute() {
    WithRowAndClip(Arguments<PlaySFXAtPointSignal>(),
                   [](const Clip& clip, Text name, Text group, float blend, Vec3 position, float volume) {
                       Sounds().PlaySFXAtPoint(name, clip, position, group, blend, volume);
                   });
}

void PlayLoopSfxCommand::Execute() {
    WithRowAndClip(Arguments<PlayLoopSFXSignal>(), [](const Clip& clip, Text name, Text group, float blend) {
        Sounds().PlayLoopSFX(name, clip, group, blend);
    });
}

void StopLoopSfxCommand::Execute() {
    // Waits for a clip that it doesn't need, so that it can't overtake the start of its loop.
    WithClip<StopLoopSFXSignal::Tuple>(Data(), [](const Clip&, Text name) { Sounds().StopLoopSFX(name); });
}

// Loops that are already playing don't jump to the new volume: the manager moves them there in
// `FixedUpdate`.
void SetLoopSFXVolumeCommand::Execute() {
    const auto& [volume] = Arguments<SetPlayLoopSFXVolumeSignal>();
    Sounds().SetLoopSFXVolume(static_cast<float>(volume));
}

void ToggleSfxCommand::Execute() {
    const auto& [on] = Arguments<ToggleSFXSignal>();
    Sounds().SetSfxEnable(on);
}

} // namespace LumoFramework
