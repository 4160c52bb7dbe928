/*
 * Drives one source, whose volume is the layer's volume times a share that the fades change. Play
 * and Stop first end the running routines, so that an old fade cannot go on over a new clip, and
 * then act directly or start a routine on the AudioTask. Holding sets the pace to 0; fades and
 * waits treat a held source as one that still plays. One-shots sound only when Tick is called, and
 * a callback for the end is run either by CheckPlayFinish or by Stop.
 */
#include "client/presentation/sound/audio_source_wrapper.h"

#include "client/core/game_define.h"
#include "engine/frame/time.h"
#include "engine/media/audio_source.h"
#include "engine/scene/pace.h"
#include "engine/scene/scene.h"

namespace client {

using engine::AudioClip;
using engine::AudioSource;
using engine::Routine;
using AudioSourceWrapper = AudioManager::AudioSourceWrapper;

namespace {

constexpr float fadeTime = GameDefine::audioFadeDuraction;
constexpr float lowShare = 0.1f;  // share of the volume while the clip changes
constexpr float lastSeconds = 4;  // a clip counts as over so many seconds before its end

}  // namespace

// The scene object carries both components and the wrapper refers to them weakly, which is why
// Stop checks that they are still there.
AudioSourceWrapper::AudioSourceWrapper(const std::string& name,
                                       const Ref<engine::Transform>& parent) {
  LUA_CONSTRUCTOR(AudioSourceWrapper, name, parent);
  Ref<engine::SceneObject> object = engine::createObject(name, parent ? parent->object() : none);
  changeTask_ = object->add<AudioTask>();
  source_ = object->add<AudioSource>();
}

void AudioSourceWrapper::Play(const Ref<AudioClip>& clip, bool isLoop, bool bFade,
                              const Delegate<void()>& playFinishCb) {
  LUA_METHOD(Play, clip, isLoop, bFade, playFinishCb);
  // Held at request 5, the layer stays held for a clip that arrives while the count is still 5; at
  // 6 the hold ends.
  if (request != heldRequest_) Hold(false);  // a clip asked for before the hold waits, too
  source_->loop = isLoop;
  StopRoutines();
  // A fade that was cut off may have left the share low while the old clip still plays.
  if (!bFade) Fade(1);
  if (playFinishCb || bFade) {
    engine::start(*changeTask_.lock(), MuiscFadeInFadeOut(bFade, clip, playFinishCb));
    return;
  }
  source_->clip = clip;
  source_->play();
}

void AudioSourceWrapper::PlayOneShot(const Ref<AudioClip>& clip) {
  LUA_METHOD(PlayOneShot, clip);
  if (clip) playOneShotPath_.try_emplace(clip->name(), clip);
}

void AudioSourceWrapper::PlayOneShotAction(const Ref<AudioClip>& clip) {
  LUA_METHOD(PlayOneShotAction, clip);
  source_->playOneShot(clip);
}

void AudioSourceWrapper::PauseAction() {
  LUA_METHOD(PauseAction);
  source_->pause();
}

void AudioSourceWrapper::Stop(bool fade) {
  LUA_METHOD(Stop, fade);
  // Counted before the early returns, so that a clip still loading is overtaken even when the
  // layer is silent.
  ++request;
  playOneShotPath_.clear();
  if (!source_ || !changeTask_) return;
  // A fade does not advance at pace 0, so a held layer has to be released before it can fade out.
  Hold(false);
  if (!source_->playing()) {
    if (!isListenerAuidoState_) StopRoutines();  // a clip may be about to begin
    return;
  }
  // This also ends CheckPlayFinish, so the callback is called below, when a fade has only begun.
  // It comes last because a clip that it plays must not be silenced by this stop.
  StopRoutines();
  if (fade) {
    engine::start(*changeTask_.lock(), FadeOut());
  } else {
    Silence();
  }
  std::exchange(playFinishCb_, none)();  // the callback may play the next clip
}

void AudioSourceWrapper::Hold(bool holds) {
  LUA_METHOD(Hold, holds);
  // Requests count up from 0, so -1 matches none of them.
  heldRequest_ = holds ? request : -1;
  engine::setPace(source_->object(), holds ? 0 : 1);
}
bool AudioSourceWrapper::IsHeld() const {
  LUA_METHOD(IsHeld);
  return engine::paceOf(source_.lock()) == 0;
}

void AudioSourceWrapper::Silence() {
  LUA_METHOD(Silence);
  source_->stop();
  source_->clip = none;
  // After a fade-out the share is 0, and the next clip would not be heard.
  Fade(1);
}

void AudioSourceWrapper::Tick() {
  LUA_METHOD(Tick);
  // The map is emptied first, so one-shots added meanwhile wait for the next tick.
  for (const auto& [name, clip] : std::exchange(playOneShotPath_, {})) PlayOneShotAction(clip);
}

void AudioSourceWrapper::AddPlayFinishAction(const Delegate<void()>& action) {
  LUA_METHOD(AddPlayFinishAction, action);
  // While one action waits, a further one is dropped.
  if (isListenerAuidoState_) return;
  if (!source_->playing() && !IsHeld()) return action();
  playFinishCb_ = action;
  engine::start(*changeTask_.lock(), CheckPlayFinish());
}

void AudioSourceWrapper::SetOutPutGroup(const engine::MixerGroup& group) {
  LUA_METHOD(SetOutPutGroup, group);
  if (source_) source_->group = group;
}

float AudioSourceWrapper::volume() const { LUA_GET(volume, volume_); }
void AudioSourceWrapper::volume(float volume) {
  LUA_SET(volume, volume);
  volume_ = volume;
  // Keeps the share of a running fade: volume 0.6 at share 0.5 gives 0.3. Guided sources take the
  // full 0.6.
  Fade(share_);
  for (const Ref<AudioSource> other : guided_) {
    if (other) other->volume = volume;
  }
}
void AudioSourceWrapper::Fade(float share) {
  LUA_METHOD(Fade, share);
  share_ = share;
  source_->volume = volume_ * share;
}

bool AudioSourceWrapper::mute() const { LUA_GET(mute, source_->mute); }
void AudioSourceWrapper::mute(bool mute) {
  LUA_SET(mute, mute);
  source_->mute = mute;
  for (const Ref<AudioSource> other : guided_) {
    if (other) other->mute = mute;
  }
}

void AudioSourceWrapper::Guide(const Ref<AudioSource>& source) {
  LUA_METHOD(Guide, source);
  // Keeps a source from being listed twice, and clears entries whose source has gone.
  Unguide(source);
  guided_.emplace_back(source);
  source->volume = volume_;
  source->mute = mute();
}
void AudioSourceWrapper::Unguide(const Ref<AudioSource>& source) {
  LUA_METHOD(Unguide, source);
  std::erase_if(guided_, [&](const Weak<AudioSource>& one) { return !one || one == source; });
}

void AudioSourceWrapper::Speed(float speed) {
  LUA_SET(Speed, speed);
  source_->pitch = speed;
}

void AudioSourceWrapper::StopRoutines() {
  LUA_METHOD(StopRoutines);
  // A stopped CheckPlayFinish cannot reset this itself, and later finish actions would be ignored.
  isListenerAuidoState_ = false;
  engine::stopAll(*changeTask_.lock());
  // Without a new clip the volume is whole again, or the next fade would go on from this one.
  if (!source_->playing()) Fade(1);
}

// Takes the clip and the callback by value, because the routine outlives the call that started it.
Routine AudioSourceWrapper::MuiscFadeInFadeOut(bool bFade, Ref<AudioClip> nextClip,
                                               Delegate<void()> finishCb) {
  LUA_ROUTINE(MuiscFadeInFadeOut, bFade, nextClip, finishCb);
  // The same clip again needs no dip, so the share only rises to 1.
  float low = source_->clip == nextClip ? 1 : lowShare;
  // Lasts in proportion to the share left: from 0.5 it takes half of fadeTime. On a silent source
  // it ends at once.
  if (bFade) co_await MusicFadeChange(share_, low, fadeTime * share_);
  source_->clip = nextClip;
  source_->play();
  if (bFade) co_await MusicFadeChange(low, 1, fadeTime);
  if (!finishCb) co_return;
  // Waits for the clip's last seconds. A long frame may have skipped them, and the clip
  // may be gone.
  while (nextClip && (source_->playing() || IsHeld()) &&
         nextClip->length - source_->position() > lastSeconds) {
    // For a clip of 30 seconds the wait ends at 26. One of 4 seconds or less does not wait here.
    co_await engine::nextFrame();
  }
  finishCb();
}

Routine AudioSourceWrapper::MusicFadeChange(float start, float end, float duration) {
  LUA_ROUTINE(MusicFadeChange, start, end, duration);
  // A duration of 0 skips the loop and with it the division.
  for (float elapsed = 0; elapsed < duration && (source_->playing() || IsHeld());) {
    // The fade goes on at the pace at which sounds play.
    elapsed += engine::Time::unscaledDelta() * engine::paceOf(source_.lock());
    Fade(engine::lerp(start, end, elapsed / duration));
    co_await engine::nextFrame();
  }
  // The last step may overshoot, and a source that stops early leaves the loop midway; both end at
  // the exact value.
  Fade(end);
}

Routine AudioSourceWrapper::FadeOut() {
  LUA_ROUTINE(FadeOut);
  co_await MusicFadeChange(share_, 0, fadeTime * share_);
  Silence();
}

Routine AudioSourceWrapper::CheckPlayFinish() {
  LUA_ROUTINE(CheckPlayFinish);
  isListenerAuidoState_ = true;
  while (source_->playing() || IsHeld()) co_await engine::nextFrame();
  // Cleared before the callback, so that it can add a new finish action.
  isListenerAuidoState_ = false;
  std::exchange(playFinishCb_, none)();  // the callback may play the next clip
}

}  // namespace client
