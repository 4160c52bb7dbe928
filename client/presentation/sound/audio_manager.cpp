/*
 * Plays clips by path, on one wrapper per layer or on sources that callers own. Requests go
 * through ClipOf, which keeps one AssetAudio per path in clipAssets_, and then through its Load,
 * whose callback starts the clip if it is still wanted. For layers a request number decides that,
 * for callers' sources an entry in awaited_. Music, ambience and voices give their clip back when
 * the next one replaces it, whereas one-shots of a layer leave theirs counted until it is
 * released. Start must come before any use of a layer, and Destroy ends them all.
 */
#include "client/presentation/sound/audio_manager.h"

#include "client/core/lua_event_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/player_leaves.h"
#include "client/core/slips.h"
#include "client/presentation/sound/asset_mixer.h"
#include "client/presentation/sound/audio_source_wrapper.h"
#include "engine/scene/scene.h"

namespace client {

using engine::AudioClip;
using engine::AudioSource;

namespace {

const PlayerLeaves sounds("sounds", [] {
  if (Ref<AudioManager> all = AudioManager::InstanceIfAlive()) all->ForgetPlayer();
});

}  // namespace

void AudioManager::Start() {
  LUA_METHOD(Start);
  if (root_) return;  // a second start leaves all that plays alone
  root_ = engine::createKept("[AudioManager]");
  boost::mp11::mp_for_each<boost::describe::describe_enumerators<EAudioLayer>>([&](auto layer) {
    audioSourceWrappers_[layer.value] = New<AudioSourceWrapper>(layer.name, root_->transform());
  });
}

void AudioManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  for (const auto& [layer, wrapper] : audioSourceWrappers_) wrapper->Tick();
}

void AudioManager::Destroy() {
  LUA_METHOD(Destroy);
  // The layers stop before ReleaseAll takes their clips away, and without a fade, since the
  // wrappers are cleared right after and couldn't finish one.
  for (const auto& [layer, wrapper] : audioSourceWrappers_) wrapper->Stop(false);
  ReleaseAll();
  audioSourceWrappers_.clear();
  engine::destroy(root_.lock());
}

void AudioManager::PlayMusic(const std::string& location, bool loop,
                             const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayMusic, location, loop, finishCb);
  if (!location.empty()) PlayAudioClip(EAudioLayer::Music, location, loop, finishCb);
}

void AudioManager::PlayAmbient(const std::string& location, bool loop) {
  LUA_METHOD(PlayAmbient, location, loop);
  if (!location.empty()) PlayAudioClip(EAudioLayer::Ambient, location, loop, none);
}

void AudioManager::PlayVoice(const std::string& location) {
  LUA_METHOD(PlayVoice, location);
  if (location.empty() || IsMute(EAudioLayer::Voice)) return;
  PlayAudioClip(EAudioLayer::Voice, location, false, none);
}

void AudioManager::PlaySound(const std::string& location) {
  LUA_METHOD(PlaySound, location);
  if (location.empty() || IsMute(EAudioLayer::Sound)) return;
  PlayAudioClip(EAudioLayer::Sound, location, false, none);
}

void AudioManager::PlayUISound(const std::string& location) {
  LUA_METHOD(PlayUISound, location);
  // There are no wrappers before Start and after Destroy, when Layer would throw
  // std::out_of_range; a UI sound asked for then is skipped.
  if (audioSourceWrappers_.empty() || location.empty() || IsMute(EAudioLayer::UI)) return;
  PlayAudioClip(EAudioLayer::UI, location, false, none);
}

void AudioManager::PlayAudioClip(EAudioLayer layer, const std::string& location, bool isLoop,
                                 const Delegate<void()>& playFinishCb) {
  LUA_METHOD(PlayAudioClip, layer, location, isLoop, playFinishCb);
  bool oneAtATime = layer != EAudioLayer::Sound && layer != EAudioLayer::UI;
  bool lasts = layer == EAudioLayer::Music || layer == EAudioLayer::Ambient;
  // The bool adds 1 for layers that play one clip at a time and 0 for Sound and UI. If music A
  // gets number 5 and B then gets 6, A finds 6 instead of 5 when it has loaded, and isn't played.
  int request = Layer(layer)->request += oneAtATime;
  Ref<AssetAudio> asset = ClipOf(location, layer);
  // The asset is captured weakly because the AssetAudio stores this callback; a strong reference
  // would let it keep itself alive.
  auto play = [=, this, asset = Weak<AssetAudio>(asset)](const Ref<AudioClip>& clip) {
    bool isWanted = Layer(layer)->request == request;
    if (clip && isWanted) {
      return PlayAudioClipInternal(layer, clip, isLoop, asset.lock(), playFinishCb);
    }
    // A music or ambience clip that still awaits its download keeps its count, as this callback
    // will run again for it. Any other clip that won't play is given back here, which balances the
    // count made by Load.
    if (!(lasts && asset && asset->IsAwaited())) GiveBack(asset.lock());
  };
  asset->Load({this, play}, lasts);
}

void AudioManager::PlayAudioClipInternal(EAudioLayer layer, const Ref<AudioClip>& clip, bool isLoop,
                                         const Ref<AssetAudio>& asset,
                                         const Delegate<void()>& playFinishCb) {
  LUA_METHOD(PlayAudioClipInternal, layer, clip, isLoop, asset, playFinishCb);
  if (!clip) return;
  switch (layer) {
    case EAudioLayer::Music:
    case EAudioLayer::Ambient:
    case EAudioLayer::Voice:
      Layer(layer)->Play(clip, isLoop, layer != EAudioLayer::Voice, playFinishCb);
      // The former clip is given back only after Play has been handed the new one. If the same
      // clip is played again, Load has raised its count from 1 to 2 and this lowers it to 1, so it
      // stays loaded.
      GiveBack(std::exchange(Layer(layer)->curPlaySound, asset));
      break;
    case EAudioLayer::Sound:
    case EAudioLayer::UI: Layer(layer)->PlayOneShot(clip); break;
    default: throw engine::Error(std::to_string(static_cast<int>(layer)));
  }
  TryToChangeLayerSnapshot(layer);
}

void AudioManager::Stop(EAudioLayer layer, bool fade) {
  LUA_METHOD(Stop, layer, fade);
  Layer(layer)->Stop(fade);
}

int AudioManager::LatestRequest(EAudioLayer layer) const {
  LUA_METHOD(LatestRequest, layer);
  return Layer(layer)->request;
}

void AudioManager::StopRequest(EAudioLayer layer, int request, bool fade) {
  LUA_METHOD(StopRequest, layer, request, fade);
  if (Layer(layer)->request == request) Stop(layer, fade);
}

void AudioManager::Hold(EAudioLayer layer, bool holds) {
  LUA_METHOD(Hold, layer, holds);
  Layer(layer)->Hold(holds);
}

void AudioManager::ForgetPlayer() {
  LUA_METHOD(ForgetPlayer);
  for (const auto& [layer, wrapper] : audioSourceWrappers_) {
    // A click may have led here, so its sound goes on. A layer that the player had made
    // softer can't fade out, since its volume is reset for the next player.
    if (layer != EAudioLayer::UI) wrapper->Stop(wrapper->volume() == 1 && !wrapper->mute());
    wrapper->Speed(1);
    wrapper->volume(1);
    wrapper->mute(false);
  }
  for (const auto& [path, mixer] : auidoMixers_) mixer->ChangeSnapShot("", 1);
}

void AudioManager::Stop(const Ref<AudioSource>& source) {
  LUA_METHOD_N(2, Stop, source);
  if (!source) return;
  // A clip that loads later looks for its entry here and, finding none, doesn't start.
  std::erase_if(awaited_, [&](const Awaited& one) { return one.source == source; });
  source->stop();
  source->playsAutomatically = false;
}

Ref<AssetAudio> AudioManager::PlaySound(const Ref<AudioSource>& source, const std::string& location,
                                        EAudioLayer soundLayer) {
  LUA_METHOD_N(2, PlaySound, source, location, soundLayer);
  return PlayOn(source, location, soundLayer, OnSource::OneShot);
}

Ref<AssetAudio> AudioManager::Play(const Ref<AudioSource>& source, const std::string& location) {
  LUA_METHOD(Play, source, location);
  return PlayOn(source, location, EAudioLayer::Sound, OnSource::Clip);
}

Ref<AssetAudio> AudioManager::PlayLoopSound(const Ref<AudioSource>& source,
                                            const std::string& location) {
  LUA_METHOD(PlayLoopSound, source, location);
  return PlayOn(source, location, EAudioLayer::Sound, OnSource::Loop);
}

// Plays a clip on a source once it is loaded, if the source still exists and is still to play it.
Ref<AssetAudio> AudioManager::PlayOn(const Ref<AudioSource>& source, const std::string& location,
                                     EAudioLayer layer, OnSource way) {
  LUA_METHOD(PlayOn, source, location, layer, way);
  if (!source || location.empty() || (IsMute(layer) && way != OnSource::Loop)) return none;
  Follow(source, layer);
  // A Loop request removes a waiting Clip or Loop of the same source, while one-shots neither
  // remove others nor are removed. Entries whose source is gone are dropped on the way.
  std::erase_if(awaited_, [&](const Awaited& one) {  // a source has one clip, the latest
    bool isReplaced = way != OnSource::OneShot && one.way != OnSource::OneShot;
    return !one.source || (one.source == source && isReplaced);
  });
  int request = ++lastAwaited_;
  // The entry must be there before Load, which calls back at once for a clip that is already
  // loaded; the callback would otherwise find no entry and not play.
  awaited_.push_back({request, source, way});
  // The clip is filed under Sound whatever layer sets its loudness, so ReleaseLayer for Sound
  // drops it too, unless another layer asked for that path first.
  Ref<AssetAudio> asset = ClipOf(location, EAudioLayer::Sound);
  auto loaded = [=, this, asset = Weak<AssetAudio>(asset)](const Ref<AudioClip>& clip) {
    auto awaited = std::ranges::find(awaited_, request, &Awaited::request);
    // While a Clip or Loop awaits its download, its entry stays for the second call; a one-shot
    // gives up its entry at the first answer.
    bool awaits = way != OnSource::OneShot && asset && asset->IsAwaited();
    if (awaits || awaited == awaited_.end()) return;
    Ref<AudioSource> here = awaited->source;
    awaited_.erase(awaited);
    if (!clip) return;
    if (way == OnSource::OneShot) return here->playOneShot(clip);
    here->clip = clip;
    if (way == OnSource::Loop) here->loop = true;
    here->playsAutomatically = here->loop;  // plays whenever its object is seen again
    here->play();
  };
  // The caller is counted and gets the asset even if the clip then fails to load, so he has to
  // give it back in that case too.
  return asset->Load({source, loaded}, way != OnSource::OneShot) ? asset : none;
}

void AudioManager::Follow(const Ref<AudioSource>& source, EAudioLayer layer) {
  LUA_METHOD(Follow, source, layer);
  for (const auto& [other, wrapper] : audioSourceWrappers_) {
    // The source leaves the other layers first, so that one layer alone guides it.
    if (other != layer) wrapper->Unguide(source);
  }
  Layer(layer)->Guide(source);
}

void AudioManager::Mute(bool isMute) {
  LUA_METHOD(Mute, isMute);
  for (const auto& [layer, wrapper] : audioSourceWrappers_) wrapper->mute(isMute);
}

void AudioManager::Mute(EAudioLayer layer, bool isMute) {
  LUA_METHOD_N(2, Mute, layer, isMute);
  Layer(layer)->mute(isMute);
}

bool AudioManager::IsMute(EAudioLayer layer) {
  LUA_METHOD(IsMute, layer);
  return Layer(layer)->mute();
}

void AudioManager::SetAllVolume(float volume) {
  LUA_METHOD(SetAllVolume, volume);
  for (const auto& [layer, wrapper] : audioSourceWrappers_) wrapper->volume(volume);
}

void AudioManager::SetVolume(EAudioLayer layer, float volume) {
  LUA_METHOD(SetVolume, layer, volume);
  constexpr float loudest = 2;  // whoever wants more than this means percent
  // This only warns: a volume of 80 is reported and becomes 1, while 1.5 becomes 1 without a word.
  if (volume > loudest) TellDoubt("Volumes go from 0 to 1, not to 100");
  Layer(layer)->volume(engine::clamp01(volume));
}

float AudioManager::GetVolume(EAudioLayer layer) {
  LUA_METHOD(GetVolume, layer);
  return Layer(layer)->volume();
}

void AudioManager::SetRunSpeed(float speed) {
  LUA_METHOD(SetRunSpeed, speed);
  for (const auto& [layer, wrapper] : audioSourceWrappers_) wrapper->Speed(speed);
}

Ref<AssetAudio> AudioManager::Preload(const std::string& location, EAudioLayer layer,
                                      const ClipCallback& callback) {
  LUA_METHOD(Preload, location, layer, callback);
  if (location.empty()) return none;
  Ref<AssetAudio> asset = ClipOf(location, layer);
  // Without a callback, a clip that is already loaded counts nobody, and the answer is none: there
  // is nothing to give back.
  return asset->Load(callback) ? asset : none;
}

void AudioManager::ReleaseAudioClip(const std::string& location) {
  LUA_METHOD(ReleaseAudioClip, location);
  auto found = clipAssets_.find(location);
  if (found == clipAssets_.end()) return;
  // Holds the asset past the erase, which drops the map's reference, so that UnLoad still has an
  // object to work on.
  Ref<AssetAudio> asset = found->second;
  if (asset->Release() >= 1) return;
  clipAssets_.erase(found);
  asset->UnLoad();
}

void AudioManager::GiveBack(const Ref<AssetAudio>& clip) {
  LUA_METHOD(GiveBack, clip);
  if (!clip) return;
  auto found = clipAssets_.find(clip->AssetPath());
  // Compares the object and not just the path: after ReleaseLayer the path may belong to a new
  // AssetAudio with a count of its own, which the holder of the old one must not lower.
  if (found != clipAssets_.end() && found->second == clip) ReleaseAudioClip(clip->AssetPath());
}

void AudioManager::ReleaseLayer(EAudioLayer layer) {
  LUA_METHOD(ReleaseLayer, layer);
  // Goes by the layer a clip was first asked for, and drops it whatever its count is.
  std::erase_if(clipAssets_, [&](const auto& entry) {
    if (entry.second->AudioLayer() != layer) return false;
    entry.second->UnLoad();
    return true;
  });
}

void AudioManager::ReleaseAll() {
  LUA_METHOD(ReleaseAll);
  // Each map is emptied before its entries are released, so a lookup during the release can't find
  // a clip or mixer that is going.
  for (const auto& [location, asset] : std::exchange(clipAssets_, {})) asset->UnLoad();
  for (const auto& [path, mixer] : std::exchange(auidoMixers_, {})) mixer->Destory();
}

void AudioManager::SetLayerMixerGroup(EAudioLayer layer, const std::string& mixerPath,
                                      const std::string& groupPath) {
  LUA_METHOD(SetLayerMixerGroup, layer, mixerPath, groupPath);
  // A mixer that hasn't loaded yet answers no group, so such a call changes nothing and isn't
  // repeated later.
  if (auto group = MixerOf(mixerPath)->GetAudioGroup(groupPath)) {
    Layer(layer)->SetOutPutGroup(*group);
  }
}

void AudioManager::SetAudioSourceMixerGroup(const Ref<AudioSource>& source,
                                            const std::string& mixerPath,
                                            const std::string& groupPath) {
  LUA_METHOD(SetAudioSourceMixerGroup, source, mixerPath, groupPath);
  auto group = MixerOf(mixerPath)->GetAudioGroup(groupPath);
  if (group && source) source->group = *group;
}

void AudioManager::ChangeMixerSnapshot(const std::string& mixerPath,
                                       const std::string& snapshotName, float fadeTime) {
  LUA_METHOD(ChangeMixerSnapshot, mixerPath, snapshotName, fadeTime);
  MixerOf(mixerPath)->ChangeSnapShot(snapshotName, fadeTime);
}

std::string AudioManager::GetMixerSnapshot(const std::string& mixerPath) {
  LUA_METHOD(GetMixerSnapshot, mixerPath);
  return MixerOf(mixerPath)->CurSnapShot();
}

void AudioManager::TryToChangeLayerSnapshot(EAudioLayer layer) {
  LUA_METHOD(TryToChangeLayerSnapshot, layer);
  if (layer != EAudioLayer::Voice) return;
  Ref<AudioSourceWrapper> speaker = Layer(layer);
  TellOfVoice(speaker, true);
  // The action looks the wrapper up anew and so holds no reference to the very wrapper it is added
  // to.
  speaker->AddPlayFinishAction({this, [this, layer] { TellOfVoice(Layer(layer), false); }});
}

void AudioManager::TellOfVoice(const Ref<Object>& speaker, bool speaks) {
  LUA_METHOD(TellOfVoice, speaker, speaks);
  // Removing the speaker first keeps it listed once when it speaks again. If A and B begin, both
  // beginnings are told; A's end isn't, as B is still listed, but B's end is.
  std::erase_if(speakers_, [&](const Weak<Object>& one) { return !one || one == speaker; });
  if (speaks) speakers_.push_back(speaker);
  if (!speaks && !speakers_.empty()) return;
  // The last voice may end together with the game.
  if (!speaks && !LuaEventManager::InstanceIfAlive()) return;
  TellRules(LuaEventKey::OnPlayAudioLayer, {static_cast<int>(EAudioLayer::Voice), speaks});
}

Ref<AudioManager::AudioSourceWrapper> AudioManager::Layer(EAudioLayer layer) const {
  LUA_METHOD(Layer, layer);
  return audioSourceWrappers_.at(layer);
}

Ref<AssetAudio> AudioManager::ClipOf(const std::string& location, EAudioLayer layer) {
  LUA_METHOD(ClipOf, location, layer);
  Ref<AssetAudio>& asset = clipAssets_[location];
  // The layer matters only for a new path; a known clip keeps its first one. Counting is left to
  // Load.
  if (!asset) asset = New<AssetAudio>(location, layer);
  return asset;
}

Ref<AssetMixer> AudioManager::MixerOf(const std::string& mixerPath) {
  LUA_METHOD(MixerOf, mixerPath);
  Ref<AssetMixer>& mixer = auidoMixers_[mixerPath];
  // A mixer that was lost is replaced by one loaded anew, so callers should ask here each time and
  // not keep the old one.
  if (!mixer || mixer->IsLost()) mixer = New<AssetMixer>(mixerPath);
  return mixer;
}

}  // namespace client

template class client::ManagerBase<client::AudioManager>;
template class client::ModuleManager<client::AudioManager>;
