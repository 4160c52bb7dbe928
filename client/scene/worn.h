#pragma once
#include <string>

#include "client/assets/held_asset.h"
#include "engine/scene/scene_object.h"

namespace client {

// A model that something wears: dust, a mark, whatever stands for it from afar. It comes late, and may have to go
// before. Who wears another one keeps the former until that has come.
//
//   Worn dust_;                                                         // in the class
//   dust_.Wear(RaisesDust() ? path : "", Target(), this, &Tower::Show);  // whenever it looks what shows
//
// The method hears each time that the model begins to show: when it has come, or shows again. It works out from what
// holds by then how `Model()` looks; nothing of the wish waits with the load.
class Worn {
 public:
  Worn() = default;
  Worn(const Worn&) = delete;
  Worn& operator=(const Worn&) = delete;
  ~Worn() { TakeOff(); }

  // Does nothing while it wears this already, even if that still loads or can't be had. No path hides it. Without
  // a parent it stands by itself.
  template <class Owner, class Begins>
  void Wear(const std::string& path, const Ref<engine::Transform>& parent, Owner* owner,
            Begins begins) {
    if (path.empty()) return Hide();
    if (!IsWorn(path)) Begin(path, parent, owner, {owner, begins});
  }
  void Hide();     // it is kept, to show again; what still loads doesn't come
  void TakeOff();  // it goes

  Ref<engine::SceneObject> Model() const { return now_.model; }  // hidden, too; none while it loads
  Ref<engine::SceneObject> Former() const { return former_.model; }  // as long as that loads
  bool IsWorn(const std::string& path) const;
  bool IsComing() const;  // it loads, or has to be downloaded first; not one that can't be had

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
  bool hasCome_ = false;  // and may have gone since, with its parent
  Look now_, former_;     // the former one shows while the next one loads
};

}  // namespace client
