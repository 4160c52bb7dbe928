/*
 * Works out a place between two points on each tick and hands it to MoveTo, which subclasses
 * share.
 */
#include "client/core/actions/translation_action.h"

namespace client::GameAction {

TranslationAction::TranslationAction() { LUA_CONSTRUCTOR(TranslationAction); }

void TranslationAction::Begin() {
  LUA_METHOD(Begin);
  current = From;
  // A move without length ends right here, so `CallBack` runs before the starting call returns and
  // must be set by then.
  if (Delay == 0) OnActionDone();
}

void TranslationAction::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (!Advance(deltaTime)) return;
  engine::Vec3 place = engine::lerp(From, To, Progress());
  // Rounding may keep the place from ever meeting `To` exactly, so time ends the move too.
  MoveTo(place, engine::distance(place, To) == 0 || lastDeltaTime >= Delay);
}

void TranslationAction::MoveTo(const engine::Vec3& place, bool atEnd) {
  LUA_METHOD(MoveTo, place, atEnd);
  // Stored before either callback runs, so that the owner reads the new place from Current.
  current = atEnd ? To : place;
  atEnd ? OnActionDone() : OnValueChangedHanler();
}

void TranslationAction::Revert() {
  LUA_METHOD(Revert);
  ActionBase::Revert();
  // Start clears the revert flag but leaves the ends exchanged; a second Revert puts them back.
  std::swap(From, To);
}

engine::Vec3 TranslationAction::Current() const { LUA_GET(Current, current); }

}  // namespace client::GameAction
