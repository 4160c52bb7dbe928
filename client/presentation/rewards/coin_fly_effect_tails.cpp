// Flights of rewards with glowing tails.
#include "client/core/engine_object_extensions.h"
#include "client/core/game_utility/game_utility.h"
#include "client/presentation/rewards/coin_fly_effect.h"
#include "client/presentation/rewards/reward_flight.h"
#include "client/ui/panels/ui_helper.h"
#include "client/ui/widgets/uraw_image.h"
#include "engine/math/random.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene.h"

namespace client {

using engine::Vec3;

// Turns a vector about an axis through the origin and keeps its length: (2, 0, 0) turned by 90
// degrees about (0, 0, 1) becomes (0, 2, 0). To turn a point about another place, pass the
// difference and add that place afterwards, as RewardFlight does.
Vec3 CoinFlyEffect::Rotate(Vec3 source, Vec3 axis, float angle) {
  LUA_STATIC(CoinFlyEffect, Rotate, source, axis, angle);
  return engine::angleAxis(angle, axis) * source;
}

// Makes the copy that carries a flight and fills in its settings, but sends nothing. The caller
// has to go on with BurstOut or SendTails, since the flight ends through its last tail.
Ref<RewardFlight> CoinFlyEffect::StartFlight(const Ref<engine::Entity>& source, Vec3 from, Vec3 to,
                                             const std::string& arriveSoundPath,
                                             const Delegate<void()>& finishCb) {
  LUA_METHOD(StartFlight, source, from, to, arriveSoundPath, finishCb);
  Ref<SceneObject> flying = CopyOf(source, object());
  EngineObjectExtensions::SetUIActive(flying, true);
  Ref<RewardFlight> flight = flying->add<RewardFlight>();
  GameUtility::UseHighFrameRate(true, false);  // a high frame rate until the flight ends
  flight->from = {from.x, from.y, 0};
  flight->to = {to.x, to.y, 0};
  // The flight gets its own values here, so a later change of these fields reaches only flights
  // that start afterwards.
  flight->ctrlAngle = ctrlAngle;
  flight->tailMoveTime = tailMoveTime;
  flight->tailDelayTime = tailDelayTime;
  flight->arriveSoundPath = arriveSoundPath;
  flight->finishCb = finishCb;
  // The tails begin where this transform stands when their effect has loaded, so it has to stand
  // at the start before they are sent.
  flying->transform()->setPosition(flight->from);
  return flight;
}

// Ends the flights. Those that began on a hidden panel never woke, and hear nothing of their end.
void CoinFlyEffect::onDestroy() {
  LUA_METHOD(onDestroy);
  for (const auto& flight : object()->allInChildren<RewardFlight>(true)) flight->End();
}

void CoinFlyEffect::PlayGfxWithIcon(const Ref<engine::Entity>& tempObj, const std::string& iconPath,
                                    const std::string& arriveSoundPath, Vec3 curPos, Vec3 targetPos,
                                    const std::string& baoPath, const std::string& tailPath,
                                    const Delegate<void()>& tailCb,
                                    const Delegate<void()>& finishCb, const std::string& sColor) {
  LUA_METHOD(PlayGfxWithIcon, tempObj, iconPath, arriveSoundPath, curPos, targetPos, baoPath,
             tailPath, tailCb, finishCb, sColor);
  Ref<RewardFlight> flight = StartFlight(tempObj, curPos, targetPos, arriveSoundPath, finishCb);
  // OnTail reads this when the tail has loaded; it adds the straight tail between the two curved
  // ones.
  flight->isThreefold = true;
  flight->tailCb = tailCb;
  if (auto icon = flight->object()->inChildren<Vorn::UI::URawImage>()) {
    icon->SetTexture(iconPath, false);
    if (!sColor.empty()) icon->setColor(UIHelper::HexToColor(sColor));
  }
  Vec3 aside;
  int choices = static_cast<int>(iconOffsetVec3.size());
  // An empty list has nothing to draw from. The offset then keeps its default, and the burst still
  // waits for iconMoveOffsetTime.
  if (choices > 0) aside = iconOffsetVec3[engine::Random::range(0, choices)];
  // The jump ends long after this call has returned, so the paths and the time are captured as
  // copies.
  auto burst = [=, flight = flight.get(), hideAfter = hideIconTime] {
    flight->BurstOut(baoPath, tailPath, hideAfter);
  };
  engine::moveTo(flight->transform(), flight->from + aside, iconMoveOffsetTime)
      ->onComplete({flight, burst});
}

void CoinFlyEffect::PlayGfx(Vec3 curPos, Vec3 targetPos, const std::string& tailPath,
                            const std::string& arriveSoundPath, const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayGfx, curPos, targetPos, tailPath, arriveSoundPath, finishCb);
  Ref<RewardFlight> flight =
      StartFlight(tempItemTemplate, curPos, targetPos, arriveSoundPath, finishCb);
  // Only the tails are to be seen here, so the parts of the template are hidden. This comes before
  // SendTails, because the tails are hung below the same transform and have to stay visible.
  for (int i = 0; i < flight->transform()->childCount(); ++i) {
    flight->transform()->child(i)->object()->setActive(false);
  }
  flight->SendTails(tailPath);
}

}  // namespace client
