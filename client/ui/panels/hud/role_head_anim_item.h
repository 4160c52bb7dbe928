#pragma once
#include "client/assets/held_asset.h"
#include "client/ui/panels/hud/role_head_anim.h"
#include "engine/assets/template.h"
#include "engine/base/describe.h"

namespace client {

// One running step of a head icon's animation. When it ends it goes back to RoleHeadAnimManager,
// with its effect.
class RoleHeadAnimItem : public Object {
 public:
  DEFINE_NESTED_ENUM(Stage, Dealy, Showing, End)

  RoleHeadAnimItem(int type, const std::string& path);

  // Starts the step. Both times are in seconds.
  void Show(const Ref<RoleHeadAnim>& anim, float delay, float showTime);
  void Tick();
  void Receive();  // ends this step of the animation
  bool IsEnd() const;
  void Destroy();

  // The functions below are for steps that show an effect; other steps have none.
  void SetParent(const Ref<engine::Transform>& parent);
  void SetEffectShow(bool show);
  void InitRoot();
  void LoadRes();

  const int type;
  const std::string path;
  BOOST_DESCRIBE_CLASS(RoleHeadAnimItem, (Object), (type, path), (), ())

 private:
  void Begin();
  bool OnLoaded(const Ref<engine::Template>& effect);

  Stage currStage_ = Stage::End;
  Weak<RoleHeadAnim> anim_;
  // Seconds so far, at which the step shows, and at which it ends.
  float currTime_ = 0, showTime_ = 0, endTime_ = 0;
  Weak<engine::Transform> root_;
  HeldAsset effect_;  // the effect, kept from its first load on
};

}  // namespace client
