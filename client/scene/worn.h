#pragma once
#include <string>

#include "client/assets/held_asset.h"
#include "engine/scene/scene_object.h"

namespace client {

// A model that something wears: dust, a mark, whatever stands for the wearer from afar. Such a
// model comes late, and may have to go before. A wearer who gets another one keeps the former until
// the new one has come.
//
//   Worn dust_;                                                          // in the class
//   dust_.Wear(RaisesDust() ? path : "", Target(), this, &Tower::Show);  // in each look
//
// The method (`Show`) hears each time that the model begins to show: when it has come, or shows
// again. It works out from what holds by then how `Model()` looks; nothing of the wish waits with
// the load.
class Worn {
 public:
  Worn() = default;
  Worn(const Worn&) = delete;
  Worn& operator=(const Worn&) = delete;
  ~Worn() { TakeOff(); }

  // Shows the model with this path. Does nothing while that is worn already, even if it still loads
  // or can't be had. Without a path the model is hidden, without a parent it stands by itself.
  template <class Owner, class Begins>
  void Wear(const std::string& path, const Ref<engine::Transform>& parent, Owner* owner,
            Begins begins) {
    if (path.empty()) return Hide();
    if (!IsWorn(path)) Begin(path, parent, owner, {owner, begins});
  }
  void Hide();     // keeps the model, to show it again; a model that still loads doesn't come
  void TakeOff();  // drops the model

  // The present model, even if it is hidden; none while it loads.
  Ref<engine::SceneObject> Model() const { return now_.model; }
  // The former model, as long as the present one loads.
  Ref<engine::SceneObject> Former() const { return former_.model; }
  bool IsWorn(const std::string& path) const;
  bool IsComing() const;  // the model loads, or has to be downloaded first

 private:
  struct Look {
    HeldAsset asset;
    Weak<engine::SceneObject> model;
    void Drop();
  };
  void Begin(const std::string& path, const Ref<engine::Transform>& parent, Object* owner,
             const Delegate<void()>& begins);

  std::string path_;
  bool isWorn_ = false;
  bool hasCome_ = false;  // the model has come, and may have gone since with its parent
  Look now_, former_;     // the former model shows while the next one loads
};

}  // namespace client
