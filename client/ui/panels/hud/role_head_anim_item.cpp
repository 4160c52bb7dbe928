#include "client/ui/panels/hud/role_head_anim_item.h"

#include "client/ui/panels/hud/role_head_anim_manager.h"
#include "engine/frame/time.h"
#include "engine/scene/scene.h"
#include "engine/ui/ui_particles.h"

namespace client {

using engine::Transform;
using engine::Vec3;
using HeadType = RoleHeadAnim::RoleHeadType;

namespace {

void PutUnder(const Ref<Transform>& object, const Ref<Transform>& parent) {
  object->setParent(parent, false);
  object->setLocalScale(Vec3::one);
  object->setLocalPosition({});
  object->setLocalRotation(engine::Quat::identity);
}

}  // namespace

LUA_EXPOSE(RoleHeadAnimItem::Stage);

RoleHeadAnimItem::RoleHeadAnimItem(int type, const std::string& path) : type(type), path(path) {
  LUA_CONSTRUCTOR(RoleHeadAnimItem, type, path);
}

void RoleHeadAnimItem::Show(const Ref<RoleHeadAnim>& anim, float delay, float showTime) {
  LUA_METHOD(Show, anim, delay, showTime);
  anim_ = anim;
  currStage_ = Stage::Dealy;
  currTime_ = 0;
  showTime_ = delay;
  endTime_ = delay + showTime;
}

void RoleHeadAnimItem::Tick() {
  LUA_METHOD(Tick);
  currTime_ += engine::Time::delta();
  if (currStage_ == Stage::Dealy && currTime_ > showTime_) return Begin();
  if (currStage_ == Stage::Showing && currTime_ > endTime_) Receive();
}

void RoleHeadAnimItem::Begin() {
  LUA_METHOD(Begin);
  if (type == static_cast<int>(HeadType::ShowEffect)) {
    currStage_ = Stage::Showing;
    return LoadRes();
  }
  Ref<RoleHeadAnim> anim = anim_;
  Receive();  // the step ends first, since what it plays may fail, or begin another step
  if (!anim) return;
  if (type == static_cast<int>(HeadType::PlayAnim)) anim->PlayAnim(path);
  if (type == static_cast<int>(HeadType::ShowArmEffect)) {
    anim->ShowArmEffect(path, endTime_ - showTime_);
  }
}

void RoleHeadAnimItem::Receive() {
  LUA_METHOD(Receive);
  if (currStage_ == Stage::End) return;
  currStage_ = Stage::End;
  Ref<RoleHeadAnimItem> self(this);
  if (Ref<RoleHeadAnim> anim = std::exchange(anim_, none)) anim->RemoveStep(self);
  Ref<RoleHeadAnimManager> pool = RoleHeadAnimManager::InstanceIfAlive();
  pool ? pool->ReceiveSkillShowItem(self) : Destroy();
}

bool RoleHeadAnimItem::IsEnd() const {
  LUA_METHOD(IsEnd);
  return currStage_ == Stage::End;
}

void RoleHeadAnimItem::Destroy() {
  LUA_METHOD(Destroy);
  currStage_ = Stage::End;
  if (Ref<Transform> root = std::exchange(root_, none)) engine::destroy(root->object());
  effect_.Release();
}

// The effect that a step shows

void RoleHeadAnimItem::InitRoot() {
  LUA_METHOD(InitRoot);
  if (root_ || type != static_cast<int>(HeadType::ShowEffect)) return;
  // The root of the effect may have gone with its icon, and the loaded effect with it.
  effect_.Release();
  root_ = engine::createObject("headEffect")->transform();
}

void RoleHeadAnimItem::SetParent(const Ref<Transform>& parent) {
  LUA_METHOD(SetParent, parent);
  InitRoot();
  if (Ref<Transform> root = root_) PutUnder(root, parent);
}

void RoleHeadAnimItem::SetEffectShow(bool show) {
  LUA_METHOD(SetEffectShow, show);
  InitRoot();
  Ref<Transform> root = root_;
  if (!root) return;
  root->object()->setActive(show);
  Ref<engine::UiParticles> particles = root->object()->inChildren<engine::UiParticles>(true);
  if (particles) show ? particles->play() : particles->stop();
}

void RoleHeadAnimItem::LoadRes() {
  LUA_METHOD(LoadRes);
  InitRoot();
  if (effect_) return SetEffectShow(true);
  effect_.Load("models/prefabs/" + path, this, &RoleHeadAnimItem::OnLoaded);
}

// Shows the loaded effect. By now the step may be over, or wait for its next use.
bool RoleHeadAnimItem::OnLoaded(const Ref<engine::Template>& effect) {
  LUA_METHOD(OnLoaded, effect);
  Ref<Transform> root = root_;
  // True keeps the loaded effect, so that the next step doesn't load it again.
  if (!root || !effect) return true;
  PutUnder(engine::copy(effect, root->object())->transform(), root);
  SetEffectShow(currStage_ == Stage::Showing);
  return true;
}

}  // namespace client
