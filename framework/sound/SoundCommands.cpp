#include "framework/sound/SoundCommands.h"

#include "framework/commands/PendingLoad.h"
#include "framework/mvc/BaseModelCenter.h"
#include "framework/sound/ISoundTable.h"
#include "framework/sound/SoundManager.h"
#include "framework/sound/SoundSignals.h"

namespace LumoFramework {

using namespace Engine;

namespace {

using Clip = SoundManager::Clip;
using Name = const std::string&;

SoundManager& Sounds() {
    return InjectorFactory::Get<SoundManager>();
}

/// The sound's row; without one, or before the tables are loaded, the default output and a flat sound.
ISoundTable::Row RowOf(std::string_view name) {
    const auto* models = InjectorFactory::Find<BaseModelCenter>();
    const auto* table = models ? models->DataMgr().GetBusinessData<ISoundTable>(ISoundTable::DataId) : nullptr;
    return table ? table->FindSound(name).value_or(ISoundTable::Row()) : ISoundTable::Row();
}

/// Loads the clip that the first argument of signal `S` names, then calls `Play`, which can't capture anything, with
/// the clip and the signal's arguments.
template <class S, class Play>
void WithClip(const Payload& data, Play) {
    const auto onLoaded = [](const Payload& kept, const std::shared_ptr<Asset>& asset) {
        std::apply([&](const auto&... args) { Play()(std::dynamic_pointer_cast<AudioClip>(asset), args...); },
                   kept.As<typename S::Tuple>());
    };
    PendingLoad::Request(std::get<0>(data.As<typename S::Tuple>()), TypeOf<AudioClip>(), true, data, onLoaded);
}

} // namespace

void PlayBgmCommand::Execute() {
    WithClip<PlayBGMSignal>(Data(), [](const Clip& clip, Name name) { Sounds().PlayBGM(name, clip); });
}

void StopBgmCommand::Execute() {
    Sounds().StopBGM();
}

void ChangeBgmCommand::Execute() {
    if (Sounds().BgmEnable())
        WithClip<ChangeBGMSignal>(Data(), [](const Clip& clip, Name name) { Sounds().ChangeBGM(name, clip); });
}

void PauseBgmCommand::Execute() {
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
    WithClip<PlaySFXSignal>(Data(), [](const Clip& clip, Name name) {
        const auto [group, blend] = RowOf(name);
        Sounds().PlaySFX(name, clip, group, blend);
    });
}

void PlaySfxFreeCommand::Execute() {
    WithClip<PlaySFXFreeSignal>(Data(), [](const Clip& clip, Name name) {
        const auto [group, blend] = RowOf(name);
        Sounds().PlaySFXFree(name, clip, group, blend);
    });
}

void PlaySFXByVolumeCommand::Execute() {
    WithClip<PlaySFXByVolumeSignal>(Data(), [](const Clip& clip, Name name, float volume) {
        const auto [group, blend] = RowOf(name);
        Sounds().PlaySFXByVolume(name, clip, volume, group, blend);
    });
}

void PlaySfxAtPointCommand::Execute() {
    WithClip<PlaySFXAtPointSignal>(Data(), [](const Clip& clip, Name name, Vec3 position, float volume) {
        const auto [group, blend] = RowOf(name);
        Sounds().PlaySFXAtPoint(name, clip, position, group, blend, volume);
    });
}

void PlayLoopSfxCommand::Execute() {
    WithClip<PlayLoopSFXSignal>(Data(), [](const Clip& clip, Name name) {
        const auto [group, blend] = RowOf(name);
        Sounds().PlayLoopSFX(name, clip, group, blend);
    });
}

void StopLoopSfxCommand::Execute() {
    // It waits for a clip that it doesn't need, so that it can't overtake the start of its loop.
    WithClip<StopLoopSFXSignal>(Data(), [](const Clip&, Name name) { Sounds().StopLoopSFX(name); });
}

void SetLoopSFXVolumeCommand::Execute() {
    const auto& [volume] = Arguments<SetPlayLoopSFXVolumeSignal>();
    Sounds().SetLoopSFXVolume(static_cast<float>(volume));
}

void ToggleSfxCommand::Execute() {
    const auto& [on] = Arguments<ToggleSFXSignal>();
    Sounds().SetSfxEnable(on);
}

} // namespace LumoFramework
