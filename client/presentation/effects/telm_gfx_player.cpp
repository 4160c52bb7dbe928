/*
 * Plays an effect's three levels at the quality that both the caller and the game allow. Play()
 * stores the wish and FollowQuality() compares it with the game's limit, then starts the levels or
 * lets them rest. Events about quality and camera height run that comparison again while isPlay_
 * is set. The wish and isPlay_ outlast switching the object off, so onEnable() can take the play
 * up again. The grab registration, held under the object's id, is given back on resting, disabling
 * and destruction.
 */
#include "client/presentation/effects/telm_gfx_player.h"

#include <algorithm>
#include <array>

#include "client/presentation/effects/effect_mngr.h"
#include "client/render/quality/game_quality.h"
#include "client/render/quality/render_pipe_line_manager.h"
#include "engine/base/record.h"
#include "engine/scene/scene_object.h"

namespace client::TelmToolkit {

using engine::Emitter;
using engine::SceneObject;

namespace {

// Events that change the quality: that of the game, and the height of the camera.
constexpr std::array qualityChanges{EEventType::GameQualityChangeEvent, EEventType::LodChange};

}  // namespace

// Calls `call` for each level, the highest first.
template <class Call>
void TelmGFXPlayer::ForLevels(Call call) {
  // A level may be none, for instance when data leaves it out, and is then skipped.
  for (const Ref<GFXLevel>& level : {LODHigh, LODMedium, LODLow}) {
    if (level) call(*level);
  }
}

void TelmGFXPlayer::onEnable() {
  LUA_METHOD(onEnable);
  ForLevels([](GFXLevel& level) { level.GoOn(); });
  if (IsAutoPlay) {
    Init();
    // Asking for High leaves the game's own quality as the only limit.
    Play(static_cast<int>(GFXQuality::High), false);
  } else if (isPlay_) {
    FollowQuality(false);  // the quality may have changed
  }
  for (EEventType change : qualityChanges) {
    EventManager::Instance()->AddListener(change, {this, &TelmGFXPlayer::OnQualityChange});
  }
}

void TelmGFXPlayer::onDisable() {
  LUA_METHOD(onDisable);
  UnRegisterBatch();
  LeaveGrab();
  // The manager may be gone already when the game shuts down, and asking for it this way doesn't
  // create it again.
  auto events = EventManager::InstanceIfAlive();
  for (EEventType change : qualityChanges) {
    if (events) events->RemoveListener(change, {this, &TelmGFXPlayer::OnQualityChange});
  }
}

void TelmGFXPlayer::onDestroy() {
  LUA_METHOD(onDestroy);
  LeaveGrab();
  ForLevels([](GFXLevel& level) { level.OnDestroy(); });
}

void TelmGFXPlayer::LeaveGrab() {
  LUA_METHOD(LeaveGrab);
  auto pipeline = RenderPipeLineManager::InstanceIfAlive();
  // Stopping and then disabling comes here twice, so the id may already be unregistered.
  if (IsNeedGrab && pipeline) pipeline->UnregisterNeedGrab(id());
}

void TelmGFXPlayer::Init() {
  LUA_METHOD(Init);
  ForLevels([this](GFXLevel& level) { level.Init(IsStatic); });
}

void TelmGFXPlayer::Play(int quality, bool playDirect) {
  LUA_METHOD(Play, quality, playDirect);
  object()->setActive(true);  // switching the object on may play it, with another quality
  // Stored after the switch, so that this wish wins: for Play(0) on an object that plays by
  // itself, onEnable() stores 2 first and 0 replaces it.
  lastSetPlayQuality_ = quality;
  isPlay_ = true;
  // Only a requested play does this. A change of quality goes straight to FollowQuality() and
  // doesn't end plays that are over.
  ForLevels([](GFXLevel& level) { level.EndIfOver(); });
  FollowQuality(playDirect);
}

void TelmGFXPlayer::Play() {
  LUA_METHOD_N(2, Play);
  Play(EffectMngr::Instance()->TelmEffectQuality(), false);
}

// Plays with the quality that the game allows now.
void TelmGFXPlayer::FollowQuality(bool playDirect) {
  LUA_METHOD(FollowQuality, playDirect);
  Ref<GameQuality> game = GameQuality::Instance();
  int most = static_cast<int>(game->CurQualityLv());
  if (affectedByTerrainLOD) most += game->GetCutEffectLv();
  // With 2 from the game, a cut of -1 and 2 asked for, the result is 1, which is Medium.
  int quality = std::min(most, lastSetPlayQuality_);
  // Without allowDisable the levels play even for a negative result. With it, an endless effect
  // keeps isPlay_, so the next change of quality can bring it back, while one of 3 seconds must be
  // asked for again.
  if (quality < 0 && allowDisable) {
    constexpr float endless = -1;
    isPlay_ = maxDuration == endless;  // any other effect is over before it may show again
    return Rest();
  }
  Quality = static_cast<GFXQuality>(quality);
  ForLevels([=](GFXLevel& level) { playDirect ? level.PlayDirect() : level.Play(); });
  // While nobody sees the effect it needs no picture of what lies behind it.
  if (IsNeedGrab && running()) RenderPipeLineManager::Instance()->RegisterNeedGrab(id());
}

void TelmGFXPlayer::Stop() {
  LUA_METHOD(Stop);
  isPlay_ = false;
  Rest();
}
// Leaves isPlay_ alone, unlike Stop(), because FollowQuality() also rests effects that still wait
// for a better quality.
void TelmGFXPlayer::Rest() {
  LUA_METHOD(Rest);
  ForLevels([](GFXLevel& level) { level.Stop(); });
  LeaveGrab();
}

void TelmGFXPlayer::OnQualityChange(const Ref<IMessage>& message) {
  LUA_METHOD(OnQualityChange, message);
  // Passing true starts the parts at once instead of spreading them over frames.
  if (isPlay_) FollowQuality(true);
}

void TelmGFXPlayer::SetRunSpeed(float speed) {
  LUA_METHOD(SetRunSpeed, speed);
  ForLevels([speed](GFXLevel& level) { level.SetRunSpeed(speed); });
}
void TelmGFXPlayer::ResetRunSpeed() {
  LUA_METHOD(ResetRunSpeed);
  ForLevels([](GFXLevel& level) { level.ResetRunSpeed(); });
}

void TelmGFXPlayer::UnRegisterBatch() {
  LUA_METHOD(UnRegisterBatch);
  ForLevels([](GFXLevel& level) { level.UnRegisterBatch(); });
}

// The tools of those who make templates call this.

void TelmGFXPlayer::OnPrePlay(const std::vector<Ref<SceneObject>>& objects,
                              const Ref<GFXLevel>& item) {
  LUA_METHOD(OnPrePlay, objects, item);
  item->res.assign(objects.begin(), objects.end());
  item->pss.clear();
  for (const Ref<SceneObject>& object : objects) {
    if (!object) continue;
    for (const Ref<Emitter>& particles : object->allInChildren<Emitter>(true)) {
      // If the list holds both an object and one below it, the same particles turn up twice but
      // are entered once.
      if (std::ranges::find(item->pss, Weak<Emitter>(particles)) != item->pss.end()) continue;
      item->pss.push_back(particles);
    }
  }
}

// Durations of 2 and 5 give 5, and an empty list gives 0. One looping system makes the whole
// effect endless, and a negative duration is returned as it is. No entry may be none.
float TelmGFXPlayer::GetMaxDuration(const std::vector<Ref<Emitter>>& particleSystems) const {
  LUA_METHOD(GetMaxDuration, particleSystems);
  float longest = 0;
  for (const Ref<Emitter>& particles : particleSystems) {
    if (particles->loop) return -1;
    if (particles->duration < 0) return particles->duration;
    longest = std::max(longest, particles->duration);
  }
  return longest;
}

// Stopping first rests the levels and returns the grab before the new quality is asked for.
void TelmGFXPlayer::RunTimeContextMenuPlayHigh() {
  LUA_METHOD(RunTimeContextMenuPlayHigh);
  Stop();
  Play(static_cast<int>(GFXQuality::High), false);
}
void TelmGFXPlayer::RunTimeContextMenuPlayMiddle() {
  LUA_METHOD(RunTimeContextMenuPlayMiddle);
  Stop();
  Play(static_cast<int>(GFXQuality::Medium), false);
}
void TelmGFXPlayer::RunTimeContextMenuPlayLow() {
  LUA_METHOD(RunTimeContextMenuPlayLow);
  Stop();
  Play(static_cast<int>(GFXQuality::Low), false);
}

REGISTER_TYPE(TelmGFXPlayer);

}  // namespace client::TelmToolkit
