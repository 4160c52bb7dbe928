/*
 * Plays a voice on the owner's audio source and watches it in a routine until it ends. `speaks_`
 * ties the two ways to an end together: whichever comes first, the watch or StopPlayAction, clears
 * it, so the rules hear of the end once.
 */
#include "client/presentation/timelines/actions/role_audio_action.h"

#include "client/core/threads/task.h"
#include "client/core/threads/task_manager.h"
#include "client/presentation/sound/audio_manager.h"
#include "engine/scene/pace.h"

namespace client {
namespace {

void GiveBack(Ref<AssetAudio>& clip) {
  // The field is emptied first, so that a second call can't give back the same clip again.
  Ref<AssetAudio> held = std::exchange(clip, none);
  Ref<AudioManager> sounds = AudioManager::InstanceIfAlive();
  if (sounds) sounds->GiveBack(held);
}

}  // namespace

RoleAudioAction::RoleAudioAction(const Ref<engine::Component>& owner,
                                 const Ref<skillActionData>& data, float duration)
    : RoleBaseSkillAction(owner, data, duration) {
  LUA_CONSTRUCTOR(RoleAudioAction, owner, data, duration);
  Ref<engine::AudioSource> source = owner->object()->get<engine::AudioSource>();
  if (!source) return;
  playAuidoSource_ = source;
  AudioManager::Instance()->SetAudioSourceMixerGroup(source, "audio/mixer/master", "Voice");
}

void RoleAudioAction::PreLoadRes() {
  LUA_METHOD(PreLoadRes);
  if (bResOk || bResFail || loaded_) return;
  loaded_ = AudioManager::Instance()->Preload(actionData->GetResPath(), EAudioLayer::Sound,
                                              {this, WhenLoaded()});
}

void RoleAudioAction::DestoryRes() {
  LUA_METHOD(DestoryRes);
  RoleBaseSkillAction::DestoryRes();
  GiveBack(loaded_);
}

void RoleAudioAction::PlayActionImmediate(bool bCross) {
  LUA_METHOD(PlayActionImmediate, bCross);
  if (!playAuidoSource_) return;
  // Taking the source makes Leave fail for the action that had it before, whose stop then leaves
  // this voice alone.
  Take(playAuidoSource_.lock());
  played_ = AudioManager::Instance()->PlaySound(playAuidoSource_, actionData->GetResPath(),
                                                EAudioLayer::Voice);
  TellRules(true);
  // TellRules can lead back into StopPlayAction, which clears `speaks_`. A watch started after
  // that would report the end a second time.
  if (!speaks_) return;                                // the rules have ended the voice at once
  watch_ = TaskManager::CreateTask(WatchEnd(), none);  // goes on when the model is hidden
}

engine::Routine RoleAudioAction::WatchEnd() {
  LUA_ROUTINE(WatchEnd);
  auto goesOn = [this] {  // a paused voice goes on, too
    return playAuidoSource_ &&
           (playAuidoSource_->playing() || engine::paceOf(playAuidoSource_.lock()) == 0);
  };
  while (goesOn()) co_await engine::nextFrame();
  TellRules(false);
}

// Ends the voice. A later one of the same model goes on, and the rules hear when that is over.
void RoleAudioAction::StopPlayAction() {
  LUA_METHOD(StopPlayAction);
  // The watch has to end first, or it would see the source fall silent and report that, too.
  if (watch_) std::exchange(watch_, none)->Stop();
  bool isLast = !playAuidoSource_ || Leave(playAuidoSource_.lock());
  // `speaks_` is cleared even when a later action has the source; that action then reports the
  // end.
  if (std::exchange(speaks_, false) && isLast) {
    if (playAuidoSource_) playAuidoSource_->stop();
    TellRules(false);
  }
  // The clip goes back in either case, since this action's hold on it doesn't depend on who has
  // the source.
  GiveBack(played_);
}

void RoleAudioAction::TellRules(bool speaks) {
  LUA_METHOD(TellRules, speaks);
  speaks_ = speaks;
  // The voice may end together with the game.
  Ref<AudioManager> sounds = AudioManager::InstanceIfAlive();
  if (sounds) sounds->TellOfVoice(playAuidoSource_.lock(), speaks);
}

}  // namespace client
