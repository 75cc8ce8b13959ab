/*
 * Plays music on one lasting audio source and effects on sources pooled by sound name. A start
 * takes a source through `GetFromPool`, which lists it as used; `Execute` ages the used sources
 * and hands the finished ones back through `ReturnToPool`. The music source comes from the same
 * pools, so code that sweeps them for effects has to leave out `m_MusicAudioSource`. Loop volumes
 * glide: `SetLoopSFXVolume` queues sources and `FixedUpdate` moves them. `ChangeBGM` reaches
 * `PlayBGM` through a timer and `FinishChange`.
 */
#include "framework/sound/SoundManager.h"

#include "engine/core/Describe.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/timers/TimersManager.h"
#include "framework/util/ViewConst.h"

#include <algorithm>

namespace LumoFramework {

using namespace Engine;

namespace {

// In seconds.
constexpr float FadeInDuration = 1.5f;
constexpr float ChangeDelay = 2;
constexpr float ThrottleAge = 0.0999f; // a tenth, less what the rounding of short frames may take

// The change of volume per `FixedUpdate`: the whole way from 0 to 1 takes 100 calls.
constexpr float GlideStep = 0.01f;
constexpr float EffectMaxDistance = 1200;

bool IsActive(const Handle<AudioSource>& source) {
    return source && source->GetObject().ActiveSelf();
}

// Goes by the object's name and knows just two spellings: `city_bgm` counts as music, `city_Bgm`
// doesn't.
bool IsNamedAsMusic(const AudioSource& source) {
    const std::string& name = source.GetObject().Name();
    return name.find("BGM") != name.npos || name.find("bgm") != name.npos;
}

} // namespace

void SoundManager::Describe(TypeBuilder<SoundManager>& type) {
    using Self = SoundManager;
    using Text = std::string_view;
    using Number = std::optional<float>;
    // Scripts may leave out the blend, which then is 0, a flat sound. One wrapper serves the three
    // methods that share this signature.
    const auto withBlend = [](auto play) {
        return [play](Self& self, Text name, Clip clip, Text group, Number blend) {
            (self.*play)(name, clip, group, blend.value_or(0));
        };
    };
    type.Base<IModule>()
        .Property("BgmVolume", &Self::BgmVolume, &Self::SetBgmVolume)
        .Property("SfxVolume", &Self::SfxVolume, &Self::SetSfxVolume)
        .Property("BgmEnable", &Self::BgmEnable, &Self::SetBgmEnable)
        .Property("SfxEnable", &Self::SfxEnable, &Self::SetSfxEnable)
        .Property("IsPuase", &Self::IsPuase)
        .StaticProperty(
            "m_PlayingSFXCount", [] { return m_PlayingSFXCount; }, [](int count) { m_PlayingSFXCount = count; })
        .Method("SetResourceManager", &Self::SetResourceManager)
        .Method("PlayBGM", &Self::PlayBGM)
        .Method("ChangeBGM", &Self::ChangeBGM)
        .Method("StopBGM", &Self::StopBGM)
        .Method("BgmPause", &Self::BgmPause)
        .Method("BgmUnPause", &Self::BgmUnPause)
        .Method("IsPlayingMusic", &Self::IsPlayingMusic)
        .Method("GetPlayingMusicName", &Self::GetPlayingMusicName)
        .Method("PlaySFX", withBlend(&Self::PlaySFX))
        .Method("PlaySFXFree", withBlend(&Self::PlaySFXFree))
        .Method("PlayLoopSFX", withBlend(&Self::PlayLoopSFX))
        .Method("PlaySFXByVolume",
                [](Self& self, Text name, Clip clip, float volume, Text group, Number blend) {
                    self.PlaySFXByVolume(name, clip, volume, group, blend.value_or(0));
                })
        .Method("PlaySFXAtPoint",
                [](Self& self, Text name, Clip clip, Vec3 position, Text group, Number blend, Number volume) {
                    self.PlaySFXAtPoint(name, clip, position, group, blend.value_or(0), volume.value_or(0));
                })
        .Method("SetLoopSFXVolume", &Self::SetLoopSFXVolume)
        .Method("StopLoopSFX", &Self::StopLoopSFX)
        .Method("StopSFX", &Self::StopSFX)
        .Method("PauseSFX", &Self::PauseSFX)
        .Method("UnPauseSFX", &Self::UnPauseSFX);
}

// Sources hang below one of two parents, for used and idle ones. Both belong to a root that
// outlives scene changes, and `Shut` destroys that root.
SoundManager::SoundManager() : m_RootGO(&SceneObject::Create("POOL:AUDIO")) {
    m_UsedGO = &SceneObject::Create("USED", &m_RootGO->GetTransform()).GetTransform();
    m_UnusedGO = &SceneObject::Create("UNUSED", &m_RootGO->GetTransform()).GetTransform();
    m_RootGO->KeepAcrossScenes();
}

// Moves the used sources that pass `isDone` to the idle list, and drops entries whose source no
// longer exists.
template <class Test>
void SoundManager::ReturnToPool(Pool& pool, Test isDone) {
    std::erase_if(pool.Used, [&](const SFXAudioSource& entry) {
        AudioSource* source = entry.ASource.Get();
        if (!source)
            return true;
        // Asked only about living sources, so a test may use `ASource` without checking it.
        if (!isDone(entry))
            return false;
        pool.Unused.push_back({source});
        // `StopLoopSFX` doesn't spare the music source. Once that is back in the pool the handle
        // must go, or music and a later effect would share one source; the next `PlayBGM` takes
        // another.
        if (entry.ASource == m_MusicAudioSource)
            m_MusicAudioSource = {};
        source->Stop();
        source->SetLoop(false); // or a later one-shot of this name would never end
        source->GetTransform().SetParent(m_UnusedGO.Get());
        source->GetObject().SetActive(false);
        return true;
    });
}

template <class Work>
void SoundManager::ForEachEffect(Work work) {
    for (Pool& pool : m_Pools)
        for (SFXAudioSource& entry : pool.Used)
            if (entry.ASource && entry.ASource != m_MusicAudioSource)
                work(entry);
}

// The mixer arrives some time later, and not at all without a resource manager. Until then
// `GetAudioMixerGroup` returns null and sounds go to the default output.
void SoundManager::Init() {
    if (m_ResourcesMgr)
        m_ResourcesMgr->LoadAssetAsync<AudioMixer>(
            ViewConst::mixer_master, true,
            {this, [this](std::shared_ptr<AudioMixer> mixer) { m_MasterMixer = mixer; }});
}

void SoundManager::Execute(float deltaTime) {
    for (Pool& pool : m_Pools) {
        for (SFXAudioSource& entry : pool.Used)
            entry.Time += deltaTime;
        // A paused effect isn't playing either, so the flag keeps it from being taken for a
        // finished one. The music source stays in use even while it is stopped.
        ReturnToPool(pool, [this](const SFXAudioSource& entry) {
            return !entry.Pause && !entry.ASource->IsPlaying() && entry.ASource != m_MusicAudioSource;
        });
    }
}

// Moves each queued loop one step towards the wanted volume. From 0.5 to 0.525 it goes 0.51, 0.52,
// 0.525; the call after that finds the target reached and takes the source off the queue.
void SoundManager::FixedUpdate(float) {
    const float target = std::clamp(m_SFXLoopVolume, 0.0f, 1.0f);
    for (auto at = m_LoopAudioNeedChangeVolume.begin(); at != m_LoopAudioNeedChangeVolume.end(); ++at) {
        if (!IsActive(*at) || (*at)->Volume() == target) {
            // Erasing invalidates the iterator, so the walk ends here; the sources behind this one
            // move on with the next call.
            m_LoopAudioNeedChangeVolume.erase(at);
            return;
        }
        const float volume = (*at)->Volume();
        const float way = target - volume;
        // The last step takes up the rounding of those before it.
        const bool arrives = std::abs(way) < 1.01f * GlideStep;
        (*at)->SetVolume(arrives ? target : volume + std::copysign(GlideStep, way));
    }
}

void SoundManager::Shut() {
    // The map points into `m_Pools`, so the two are cleared together.
    m_Pools.clear();
    m_PoolsByName.clear();
    m_LoopAudioNeedChangeVolume.clear();
    m_MusicAudioSource = {};
    m_FadeIn.Kill();
    m_Changes.clear();
    if (m_RootGO)
        m_RootGO->Destroy();
}

void SoundManager::SetBgmVolume(float volume) {
    m_BGMVolume = std::clamp(volume, 0.0f, 1.0f);
    m_FadeIn.Kill(); // it would end at the old volume
    SetMusicSourceVolume(m_BGMVolume);
}

void SoundManager::SetSfxVolume(float volume) {
    m_SFXVolume = std::clamp(volume, 0.0f, 1.0f);
}

// The first call picks a source from the pool of that name and keeps it for later tracks, whatever
// their names.
void SoundManager::PlayBGM(std::string_view audioType, const Clip& audioClip) {
    if (!m_MusicAudioSource) {
        m_MusicAudioSource = &GetFromPool(audioType);
        m_MusicAudioSource->SetLoop(true);
        m_MusicAudioSource->SetVolume(m_BGMVolume);
        // Forces a start below, even if the pooled source already holds this clip.
        m_BGMStopped = true;
    }
    AudioSource& music = *m_MusicAudioSource;
    // The same clip starts again only after a stop; otherwise it plays on from where it is.
    if (std::exchange(m_BGMStopped, false) || music.Clip() != audioClip) {
        // `GetPlayingMusicName` reads the track's name back from the object.
        music.GetObject().SetName(audioType);
        music.SetClip(audioClip);
        music.Play();
    }
    // With music off the track is started and paused at once, so that `BgmUnPause` has something
    // to resume when music is on again.
    if (!m_BGMEnable)
        return BgmPause();
    // Runs also when the clip simply played on, so a repeated request fades the music in from 0
    // again. The old fade has to end first, or two would set the same volume.
    m_FadeIn.Kill();
    m_FadeIn = Tween::Float(0, m_BGMVolume, FadeInDuration, {this, &SoundManager::SetMusicSourceVolume}).SetUnscaled();
    music.SetGroup(GetAudioMixerGroup("music"));
}

// Stops the old music at once and starts the new one after `ChangeDelay`. Each call has its own
// entry and timer, so two quick calls start both tracks in turn and the later one stays.
void SoundManager::ChangeBGM(std::string_view audioType, const Clip& audioClip) {
    if (m_MusicAudioSource) {
        StopBGM();
        BgmUnPause();
    }
    MusicChange& change = m_Changes.emplace_back();
    change.Name = audioType;
    change.Music = audioClip;
    // The callback refers to the entry itself, which therefore must keep its address until
    // `FinishChange` removes it.
    TimersManager::SetTimer(ChangeDelay, {&change, [this, &change] { FinishChange(change); }});
}

void SoundManager::FinishChange(const MusicChange& change) {
    // `change` lives in the list, so it has to be used before the removal. Entries are compared by
    // address, because two may hold the same name and clip.
    PlayBGM(change.Name, change.Music);
    m_Changes.remove_if([&change](const MusicChange& other) { return &other == &change; });
}

void SoundManager::StopBGM() {
    if (!m_MusicAudioSource)
        return;
    m_MusicAudioSource->Stop();
    m_BGMStopped = true;
    m_BGMPause = false;
}

void SoundManager::BgmPause() {
    m_BGMPause = true;
    if (m_MusicAudioSource)
        m_MusicAudioSource->Pause();
}

void SoundManager::BgmUnPause() {
    // While music is off, a pause can't be lifted.
    if (!m_BGMEnable)
        return;
    m_BGMPause = false;
    if (m_MusicAudioSource)
        m_MusicAudioSource->Resume();
}

bool SoundManager::IsPlayingMusic() const {
    return m_MusicAudioSource && m_MusicAudioSource->IsPlaying();
}

std::optional<std::string> SoundManager::GetPlayingMusicName() const {
    return IsPlayingMusic() ? std::optional(m_MusicAudioSource->GetObject().Name()) : std::nullopt;
}

void SoundManager::PlaySFX(std::string_view audioType, const Clip& audioClip, std::string_view audioGroup,
                           float spatialBlend) {
    if (!IsThrottled(audioType))
        StartEffect(audioType, audioClip, audioGroup, spatialBlend);
}

void SoundManager::PlaySFXByVolume(std::string_view audioType, const Clip& audioClip, float volume,
                                   std::string_view audioGroup, float spatialBlend) {
    if (IsThrottled(audioType))
        return;
    // Null when effects are off, and then there is nothing to adjust.
    if (AudioSource* source = StartEffect(audioType, audioClip, audioGroup, spatialBlend))
        source->SetVolume(volume);
}

void SoundManager::PlaySFXAtPoint(std::string_view audioType, const Clip& audioClip, Vec3 position,
                                  std::string_view audioGroup, float spatialBlend, float volume) {
    if (IsThrottled(audioType))
        return;
    if (AudioSource* source = StartEffect(audioType, audioClip, audioGroup, spatialBlend)) {
        source->SetVolume(volume);
        source->GetTransform().SetPosition(position);
    }
}

// Skips the throttle, so each call starts a sound of its own while effects are on.
void SoundManager::PlaySFXFree(std::string_view audioType, const Clip& audioClip, std::string_view audioGroup,
                               float spatialBlend) {
    StartEffect(audioType, audioClip, audioGroup, spatialBlend);
}

void SoundManager::PlayLoopSFX(std::string_view audioType, const Clip& audioClip, std::string_view audioGroup,
                               float spatialBlend) {
    // One loop per name: while a source of this name is in use, another request does nothing.
    if (!PoolOf(audioType).Used.empty())
        return;
    if (AudioSource* source = StartEffect(audioType, audioClip, audioGroup, spatialBlend)) {
        source->SetVolume(m_SFXLoopVolume);
        source->SetLoop(true);
    }
}

void SoundManager::SetLoopSFXVolume(float v) {
    if (!m_SFXEnable)
        return;
    // Kept as given, so loops started later use it too; `FixedUpdate` limits its target to between
    // 0 and 1.
    m_SFXLoopVolume = v;
    auto& gliding = m_LoopAudioNeedChangeVolume;
    ForEachEffect([&](const SFXAudioSource& entry) {
        const Handle<AudioSource>& source = entry.ASource;
        // Only audible candidates join the queue: active, looping, not music by name, not at this
        // volume yet. A source that is already gliding isn't added twice, or it would move two
        // steps per call.
        if (IsActive(source) && source->Volume() != v && source->Loops() && !IsNamedAsMusic(*source) &&
            std::ranges::find(gliding, source) == gliding.end())
            gliding.push_back(source);
    });
}

// Takes back all active sources of this name, whether they loop or not.
void SoundManager::StopLoopSFX(std::string_view audioType) {
    ReturnToPool(PoolOf(audioType), [](const SFXAudioSource& entry) { return IsActive(entry.ASource); });
}

void SoundManager::StopSFX() {
    // The sources stay listed as used until `Execute` finds them silent and not paused.
    ForEachEffect([](SFXAudioSource& entry) { entry.ASource->Stop(); });
}

void SoundManager::PauseSFX() {
    ForEachEffect([](SFXAudioSource& entry) {
        entry.ASource->Pause();
        entry.Pause = true;
    });
}

void SoundManager::UnPauseSFX() {
    ForEachEffect([](SFXAudioSource& entry) {
        entry.ASource->Resume();
        entry.Pause = false;
    });
}

SoundManager::Pool& SoundManager::PoolOf(std::string_view audioType) {
    // Creates the pool on first use, so even a question about a name leaves an empty one behind.
    // The map keeps pointers, so `m_Pools` must not move its elements as it grows.
    Pool*& pool = ValueAt(m_PoolsByName, audioType);
    if (!pool)
        pool = &m_Pools.emplace_back();
    return *pool;
}

bool SoundManager::IsThrottled(std::string_view audioType) {
    const std::vector<SFXAudioSource>& used = PoolOf(audioType).Used;
    // New sources are appended, so the last one is the youngest. With a limit of 3 and three in
    // use, a request 0.05 seconds after the last start is refused and one after 0.1 seconds
    // passes. The test for empty matters when the limit is 0, as `back` needs an element.
    return !used.empty() && std::ssize(used) >= m_PlayingSFXCount && used.back().Time < ThrottleAge;
}

AudioSource& SoundManager::GetFromPool(std::string_view audioType) {
    Pool& pool = PoolOf(audioType);
    AudioSource* source = nullptr;
    // Idle sources may have been destroyed meanwhile; their entries are dropped until a living one
    // turns up, and failing that a new object is made.
    while (!source && !pool.Unused.empty()) {
        source = pool.Unused.front().ASource.Get();
        pool.Unused.erase(pool.Unused.begin());
    }
    if (!source)
        source = &SceneObject::Create(std::string(audioType)).AddComponent<AudioSource>();
    pool.Used.push_back({source});
    source->GetTransform().SetParent(m_UsedGO.Get());
    source->GetObject().SetActive(true);
    return *source;
}

// Starts an effect for the public methods, which then set volume, position or looping on the
// source returned. Null when effects are off.
AudioSource* SoundManager::StartEffect(std::string_view audioType, const Clip& audioClip, std::string_view audioGroup,
                                       float spatialBlend) {
    if (!m_SFXEnable)
        return nullptr;
    AudioSource& source = GetFromPool(audioType);
    source.SetSpatialBlend(spatialBlend);
    source.SetMaxDistance(EffectMaxDistance);
    source.SetClip(audioClip);
    source.Play();
    source.SetGroup(GetAudioMixerGroup(audioGroup));
    return &source;
}

// Null, for the default output, when the name is empty or the mixer isn't loaded.
std::shared_ptr<AudioMixerGroup> SoundManager::GetAudioMixerGroup(std::string_view groupName) const {
    return m_MasterMixer && !groupName.empty() ? m_MasterMixer->FindGroup(groupName) : nullptr;
}

void SoundManager::SetMusicSourceVolume(float volume) {
    // The fade calls this too, and may do so when there is no music source.
    if (m_MusicAudioSource)
        m_MusicAudioSource->SetVolume(volume);
}

} // namespace LumoFramework
