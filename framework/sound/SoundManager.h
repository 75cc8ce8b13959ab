#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "framework/core/IModule.h"
#include "framework/util/TextMap.h"

#include <deque>
#include <list>

namespace LumoFramework {

class ResourcesManager;

/// The module that plays music and effects; the game reaches it through the signals of SoundSignals.h, whose commands
/// load the clips. `audioType` is a clip's asset name, and each has a pool of sources. `audioGroup` names a group of
/// the master mixer; an empty or unknown one is the default output. Volumes are from 0 to 1. Main thread only.
class SoundManager : public IModule {
public:
    using Clip = std::shared_ptr<Engine::AudioClip>;

    /// The throttle: no further source of a name while so many are in use and the newest is younger than 0.1 s.
    static inline int m_PlayingSFXCount = 3;

    static void Describe(Engine::TypeBuilder<SoundManager>& type);

    SoundManager();

    void SetResourceManager(ResourcesManager* resources) { m_ResourcesMgr = resources; }

    /// Loads the master mixer.
    void Init() override;
    /// Takes back the sources that have finished.
    void Execute(float deltaTime) override;
    /// Lets the loops glide to their volume.
    void FixedUpdate(float fixedDeltaTime) override;
    void Shut() override;

    float BgmVolume() const { return m_BGMVolume; }
    void SetBgmVolume(float volume);
    /// Kept for the settings; no operation applies it.
    float SfxVolume() const { return m_SFXVolume; }
    void SetSfxVolume(float volume);
    // The two switches change only what later operations do, and aren't stored anywhere.
    bool BgmEnable() const { return m_BGMEnable; }
    void SetBgmEnable(bool enable) { m_BGMEnable = enable; }
    bool SfxEnable() const { return m_SFXEnable; }
    void SetSfxEnable(bool enable) { m_SFXEnable = enable; }
    bool IsPuase() const { return m_BGMPause; }

    /// Fades the music in; with music off it is left paused. The clip that is on already doesn't start again.
    void PlayBGM(std::string_view audioType, const Clip& audioClip);
    /// Stops the music, and plays this one after two seconds of real time.
    void ChangeBGM(std::string_view audioType, const Clip& audioClip);
    void StopBGM();
    void BgmPause();
    /// Only while music is on.
    void BgmUnPause();
    bool IsPlayingMusic() const;
    std::optional<std::string> GetPlayingMusicName() const;

    // A reused source keeps the volume and the position that an operation doesn't give it.
    void PlaySFX(std::string_view audioType, const Clip& audioClip, std::string_view audioGroup = {},
                 float spatialBlend = 0);
    void PlaySFXByVolume(std::string_view audioType, const Clip& audioClip, float volume,
                         std::string_view audioGroup = {}, float spatialBlend = 0);
    /// `position` is in the world.
    void PlaySFXAtPoint(std::string_view audioType, const Clip& audioClip, Engine::Vec3 position,
                        std::string_view audioGroup = {}, float spatialBlend = 0, float volume = 0);
    /// Not throttled.
    void PlaySFXFree(std::string_view audioType, const Clip& audioClip, std::string_view audioGroup = {},
                     float spatialBlend = 0);

    /// At the loop volume; at most one of each name.
    void PlayLoopSFX(std::string_view audioType, const Clip& audioClip, std::string_view audioGroup = {},
                     float spatialBlend = 0);
    /// Running loops glide there by 0.01 a fixed step. Ignored while effects are off.
    void SetLoopSFXVolume(float v);
    /// Also while effects are off.
    void StopLoopSFX(std::string_view audioType);

    // All effects at once.
    void StopSFX();
    void PauseSFX();
    void UnPauseSFX();

private:
    struct SFXAudioSource {
        Engine::Handle<Engine::AudioSource> ASource;
        /// A paused source isn't taken back.
        bool Pause = false;
        /// Seconds of scaled time since it was taken.
        float Time = 0;
    };
    /// The sources of one name, each list oldest first.
    struct Pool {
        std::vector<SFXAudioSource> Used;
        std::vector<SFXAudioSource> Unused;
    };
    /// A change of music. Its timer is bound to it, and so goes with it.
    struct MusicChange : Engine::Object {
        std::string Name;
        Clip Music;
    };

    Pool& PoolOf(std::string_view audioType);
    bool IsThrottled(std::string_view audioType);
    Engine::AudioSource& GetFromPool(std::string_view audioType);
    /// Takes back the sources in use for which `isDone` holds.
    template <class Test>
    void ReturnToPool(Pool& pool, Test isDone);
    /// A source that plays the clip; null while effects are off.
    Engine::AudioSource* StartEffect(std::string_view audioType, const Clip& audioClip, std::string_view audioGroup,
                                     float spatialBlend);
    template <class Work>
    void ForEachEffect(Work work);
    std::shared_ptr<Engine::AudioMixerGroup> GetAudioMixerGroup(std::string_view groupName) const;
    void SetMusicSourceVolume(float volume);
    void FinishChange(const MusicChange& change);

    Engine::Handle<Engine::SceneObject> m_RootGO;
    Engine::Handle<Engine::Transform> m_UsedGO;
    Engine::Handle<Engine::Transform> m_UnusedGO;
    ResourcesManager* m_ResourcesMgr = nullptr;
    std::shared_ptr<Engine::AudioMixer> m_MasterMixer;

    float m_BGMVolume = 0.7f;
    float m_SFXVolume = 1;
    float m_SFXLoopVolume = 1;
    bool m_BGMEnable = true;
    bool m_SFXEnable = true;
    bool m_BGMPause = false;
    bool m_BGMStopped = false;

    /// The source stays among the used ones of the name under which it was taken.
    Engine::Handle<Engine::AudioSource> m_MusicAudioSource;
    Engine::Tween m_FadeIn;
    std::list<MusicChange> m_Changes;

    /// In the order in which their names were first played.
    std::deque<Pool> m_Pools;
    TextMap<Pool*> m_PoolsByName;
    std::vector<Engine::Handle<Engine::AudioSource>> m_LoopAudioNeedChangeVolume;
};

} // namespace LumoFramework
