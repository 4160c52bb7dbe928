#pragma once
#include "client/battle/armies/effects/select_effect.h"
#include "client/core/collections/ordered_map.h"
#include "client/core/module_manager.h"

namespace client {

// Marks what the player selects or aims at on the world map. There is one mark of each type, which
// goes from one object to the next; only the player's own armies have a ring each (type Human).
class ActorSelectEffectManager : public ModuleManager<ActorSelectEffectManager> {
 public:
  void LateUpdate(float deltaTime) override;  // marks find their places after armies and camera
  void Destroy() override;

  // Hides the selection shown before, whatever it marks. The callback is never called.
  void Show(SelectType type, int64_t uid, const Ref<engine::Transform>& parent,
            const std::string& path, float scale, const Delegate<void()>& callback);
  // Puts a mark on the ground, whose size goes from `start` to `end`.
  void ShowTerrainEffect(SelectType type, const std::string& path, engine::Vec3 position,
                         float start, float end, float duration);
  // Lets the mark of this type shrink, then breathe. The numbers are without effect.
  void PlayTweenByType(SelectType type, float start, float end, float duration, float breathScale,
                       float breathDuration);
  // Marks the place of a castle, or an army, with which the mark then goes.
  void ShowTimeBackEffect(int64_t uid, SelectType type, const std::string& path, float scale);
  Ref<SelectEffect> CreatNewEffect(SelectType type, const std::string& path);

  void HideByUID(int64_t uid);
  void HideByType(SelectType type);
  void CloseAll();  // hides the selection; the player's armies keep their rings
  void CloseArmSlelectEffect(int64_t armId);
  // Takes all marks off an object that goes, so that the next one out of its pool wears none.
  void ReceiveFrom(int64_t uid, const Ref<engine::Transform>& object);

  Ref<engine::Transform> Root();                     // the parent of hidden marks
  OrderedMap<int64_t, SelectType> showItem() const;  // the latest mark of each marked object
  BOOST_DESCRIBE_CLASS(ActorSelectEffectManager, (ModuleManager<ActorSelectEffectManager>), (), (),
                       ())

 private:
  Ref<SelectEffect> FindEffect(SelectType type) const;
  Ref<SelectEffect> GetEffect(SelectType type, const std::string& path);
  void ShowRing(int64_t uid, const Ref<engine::Transform>& parent, const std::string& path,
                float scale);

  Weak<engine::Transform> root_;
  OrderedMap<SelectType, Ref<SelectEffect>> selectEffectDict_;
  OrderedMap<SelectType, int64_t> bearers_;             // the uid that wears each type of mark
  OrderedMap<int64_t, Ref<SelectEffect>> myArmSelect_;  // rings of the player's armies, by army
  std::vector<Ref<SelectEffect>> myArmSelectPool_;
};

}  // namespace client
