#pragma once
#include <map>
#include <string>
#include <vector>

#include "client/core/object.h"
#include "engine/scene/component.h"
#include "engine/scene/transform.h"

namespace client {

class RewardFlight;
namespace Vorn::UI {
class UImage;
}

// Lets rewards fly over the screen to where they are collected: a burst of icons, one
// icon that sends glowing tails, or the tails alone. Each is a copy of an object or of a stored
// template. Places are those of the user interface, without their depth.
class CoinFlyEffect : public engine::Component {
 public:
  using SceneObject = engine::SceneObject;
  using Transform = engine::Transform;

  // One icon of a burst.
  class Coin : public Object {
   public:
    std::string iconPath;
    bool cache = false;         // whether the icon, once arrived, waits for the next burst
    float mMoveTime = 0;        // the icon's way so far; 1 is at the target
    bool isOverToctol = false;  // whether the icon shrinks; nothing sets this yet
    float moveToctolTime = 0;   // the share of the way on which the icon grows
    Weak<Transform> mTransform, imageRect;
    Weak<Vorn::UI::UImage> itemBg, itemFrame;
    Weak<engine::Entity> madeFrom;
    bool isNative = false;  // whether the icon is as large as its picture
    BOOST_DESCRIBE_CLASS(Coin, (Object),
                         (iconPath, cache, mMoveTime, isOverToctol, moveToctolTime, mTransform,
                          imageRect, itemBg, itemFrame),
                         (), ())
  };

  // A burst of icons (coin_fly_effect.cpp). The callback hears 0 when the first icon arrives, and 1
  // at the end. An icon that is stopped comes with its transform. Cached icons have no background.
  void Play(const Ref<engine::Entity>& tempObj, const std::string& iconPath,
            const std::string& bgStr, const std::string& frame, const std::string& arriveSoundPath,
            engine::Vec3 source, engine::Vec3 target, int count, bool needCache,
            bool needNativeSize, const Delegate<void(int phase, Ref<Transform> icon)>& onFinish,
            engine::Vec2 itemSize);
  void StopPlay();  // ends all running bursts in their next frame
  void Destroy();   // destroys the icons that wait for a burst

  // Flights with tails (coin_fly_effect_tails.cpp).
  void PlayGfxWithIcon(const Ref<engine::Entity>& tempObj, const std::string& iconPath,
                       const std::string& arriveSoundPath, engine::Vec3 curPos,
                       engine::Vec3 targetPos, const std::string& baoPath,
                       const std::string& tailPath, const Delegate<void()>& tailCb,
                       const Delegate<void()>& finishCb, const std::string& sColor);
  void PlayGfx(engine::Vec3 curPos, engine::Vec3 targetPos, const std::string& tailPath,
               const std::string& arriveSoundPath, const Delegate<void()>& finishCb);
  static engine::Vec3 Rotate(engine::Vec3 source, engine::Vec3 axis, float angle);

  float generateTime = 1;                    // seconds in which the latest burst makes its icons
  float explosionRadius = 80;                // radius of a burst, in percent of its way
  float moveSpeed = 60;                      // speed of icons, in units per second
  float hideIconTime = 0.15f;                // seconds for which a single icon outlives its burst
  Ref<engine::Entity> tempItemTemplate;      // the object from which tails without an icon start
  std::vector<engine::Vec3> iconOffsetVec3;  // places to one of which a single icon jumps
  float iconMoveOffsetTime = 0.5f;           // seconds of the single icon's jump
  float ctrlAngle = 30;                      // degrees between a tail's curve and the straight line
  float tailMoveTime = 0.75f;                // seconds of a tail's flight
  float tailDelayTime = 0.2f;                // seconds from one tail to the next
  BOOST_DESCRIBE_CLASS(CoinFlyEffect, (engine::Component),
                       (generateTime, explosionRadius, moveSpeed, hideIconTime, tempItemTemplate,
                        iconOffsetVec3, iconMoveOffsetTime, ctrlAngle, tailMoveTime, tailDelayTime),
                       (), ())

 protected:
  void onDestroy() override;

 private:
  struct Burst;

  static Ref<SceneObject> CopyOf(const Ref<engine::Entity>& source, const Ref<SceneObject>& parent);
  Ref<RewardFlight> StartFlight(const Ref<engine::Entity>& source, engine::Vec3 from,
                                engine::Vec3 to, const std::string& arriveSoundPath,
                                const Delegate<void()>& finishCb);

  std::map<std::string, std::vector<Ref<Coin>>> objectPool_;  // icons that wait for a burst
  bool stopFlag_ = false;  // whether all running bursts are to end
  int playIndex_ = 0;      // how many bursts run
};

}  // namespace client
