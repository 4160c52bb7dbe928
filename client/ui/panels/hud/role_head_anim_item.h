#pragma once
#include "client/assets/held_asset.h"
#include "client/ui/panels/hud/role_head_anim.h"
#include "engine/assets/template.h"
#include "engine/base/describe.h"

namespace client {

// One running step of a head icon. It goes back to RoleHeadAnimManager when it ends, with its effect.
class RoleHeadAnimItem : public Object {
 public:
  DEFINE_NESTED_ENUM(Stage, Dealy, Showing, End)

  RoleHeadAnimItem(int type, const std::string& path);

  // Times are seconds.
  void Show(const Ref<RoleHeadAnim>& anim, float delay, float showTime);
  void Tick();
  void Receive();  // its end
  bool IsEnd() const;
  void Destroy();

  // Of its effect; steps of other kinds have none.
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
  float currTime_ = 0, showTime_ = 0, endTime_ = 0;  // the last two: when it shows, and until when
  Weak<engine::Transform> root_;
  HeldAsset effect_;  // from the first load on
};

}  // namespace client
