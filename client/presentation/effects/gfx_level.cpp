/*
 * Switches the objects and emitters of one effect level on and off, either at once or through the
 * shared action queue over the next frames. `isPlay_` keeps repeated calls from starting things
 * twice, and the uid ties queued starts to their level. Stopping withdraws these starts first, so
 * that none can wake a part that has just been switched off.
 */
#include <algorithm>

#include "client/core/actions/action_sequence_manager.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "engine/scene/scene_object.h"

namespace client::TelmToolkit {

using engine::Emitter;
using engine::SceneObject;
using GFXLevel = TelmGFXPlayer::GFXLevel;

namespace {

int lastUid = 0;

template <class T, class Call>
void ForExisting(const std::vector<Weak<T>>& list, Call call) {
  // Entries that have gone are skipped but stay in the list, so positions still match
  // `ownSpeeds_`.
  for (const Weak<T>& one : list) {
    if (Ref<T> existing = one) call(existing);
  }
}

void Activate(const Ref<SceneObject>& object) { object->setActive(true); }
void Start(const Ref<Emitter>& particles) {
  // Emitters that play on wake start when their object becomes active, so they need no call.
  if (!particles->playsOnWake) particles->play();
}

// Starts a part of an effect in one of the next frames. It is only watched, since it
// may be gone by then.
template <class T>
void StartLater(int uid, const Ref<T>& one, void (*start)(const Ref<T>&)) {
  ActionSequenceManager::Instance()->AppendAction(ActionSeqEnum::GFXPlayer, uid,
                                                  [one = Weak<T>(one), start] {
                                                    if (Ref<T> existing = one) start(existing);
                                                  });
}

}  // namespace

TelmGFXPlayer::GFXLevel::GFXLevel() : uid_(++lastUid) { LUA_CONSTRUCTOR(GFXLevel); }

void GFXLevel::Init(bool isUseBatch) {
  LUA_METHOD(Init, isUseBatch);
  IsUseBatch = isUseBatch;
}

void GFXLevel::Play() {
  LUA_METHOD(Play);
  if (!isPlay_) {
    Withdraw();
    ForExisting(res, [this](const Ref<SceneObject>& one) { StartLater(uid_, one, Activate); });
    ForExisting(pss, [this](const Ref<Emitter>& one) {
      if (!one->playsOnWake) StartLater(uid_, one, Start);
    });
    // Set as soon as the starts are queued, so a PlayDirect that follows does not hurry them.
    isPlay_ = true;
  }
  RegisterBatch();
}

void GFXLevel::PlayDirect() {
  LUA_METHOD(PlayDirect);
  if (!isPlay_) {
    ForExisting(res, Activate);
    ForExisting(pss, Start);
    isPlay_ = true;
  }
  RegisterBatch();
}

void GFXLevel::Stop() {
  LUA_METHOD(Stop);
  StopDirect(false);
}

// `isForce` also switches off parts that are active although the level never played.
void GFXLevel::StopDirect(bool isForce) {
  LUA_METHOD(StopDirect, isForce);
  if (isPlay_ || isForce) {
    Withdraw();
    ForExisting(res, [](const Ref<SceneObject>& one) { one->setActive(false); });
    ForExisting(pss, [](const Ref<Emitter>& one) { one->stop(true, true); });
    isPlay_ = false;
  }
  UnRegisterBatch();
}

void GFXLevel::Simulate(float time) {
  LUA_METHOD(Simulate, time);
  if (!isPlay_) return;
  ForExisting(pss, [time](const Ref<Emitter>& one) {
    one->stop(true, true);
    // A fixed seed, set between stop and play, makes the same time show the same particles.
    one->seed = 1;
    one->play(false);
    one->simulate(time, true, false, true);
  });
}

void GFXLevel::SetRunSpeed(float speed) {
  LUA_METHOD(SetRunSpeed, speed);
  // Speeds are noted only at the first change: with an own speed of 1, setting 2 and then 3 still
  // resets to 1. Gone emitters are noted as 0 to keep the positions.
  if (ownSpeeds_.empty()) {
    for (const Ref<Emitter> one : pss) ownSpeeds_.push_back(one ? one->speed : 0);
  }
  ForExisting(pss, [speed](const Ref<Emitter>& one) { one->speed = speed; });
}

void GFXLevel::ResetRunSpeed() {
  LUA_METHOD(ResetRunSpeed);
  for (size_t i = 0; i < std::min(pss.size(), ownSpeeds_.size()); ++i) {
    if (pss[i]) pss[i]->speed = ownSpeeds_[i];
  }
  ownSpeeds_.clear();
}

void GFXLevel::GoOn() {
  LUA_METHOD(GoOn);
  if (!isPlay_) return;
  ForExisting(pss, [](const Ref<Emitter>& started) {  // starts all systems below it, too
    for (const Ref<Emitter>& one : started->object()->allInChildren<Emitter>(true)) {
      if (one->loop && !one->playsOnWake) one->play(false);
    }
  });
}

void GFXLevel::EndIfOver() {
  LUA_METHOD(EndIfOver);
  bool isOver = isPlay_ && !pss.empty();
  ForExisting(pss, [&](const Ref<Emitter>& one) {
    // A time above 0 tells a finished emitter from one still waiting in the queue, which isn't
    // playing either.
    bool hasPlayed = one->time() > 0 && !one->isPlaying() && !one->isPaused();
    isOver &= !one->loop && hasPlayed;
  });
  if (isOver) StopDirect(false);
}

void GFXLevel::OnDestroy() {
  LUA_METHOD(OnDestroy);
  // Must come before the uid is lost, since queued starts are found by it.
  Withdraw();
  uid_ = -1;
  UnRegisterBatch();
}

void GFXLevel::Withdraw() {
  LUA_METHOD(Withdraw);
  // Asks only for a living manager, as this also runs during destruction.
  auto waiting = ActionSequenceManager::InstanceIfAlive();
  if (waiting) waiting->RemoveAction(ActionSeqEnum::GFXPlayer, uid_);
}

void GFXLevel::RegisterBatch() { LUA_METHOD(RegisterBatch); }
void GFXLevel::UnRegisterBatch() { LUA_METHOD(UnRegisterBatch); }

int GFXLevel::Uid() const { LUA_GET(Uid, uid_); }

}  // namespace client::TelmToolkit
