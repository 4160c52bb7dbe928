/*
 * Turns a request for a clip into shader properties of the model's renderer and of the shadow that
 * is shown. Play notes the clip for its part; CrossPlay then looks up the frames, derives the
 * begin time and fills the blocks, which Show and ShowShadow hand over. Split models keep their
 * state by part in `parts_`, so a clip for one part lets the other run on. Init comes before each
 * life of a pooled model and Disable after it, whereas renderer and material are looked up once
 * and kept until Destroy.
 */
#include "client/presentation/baked/sprite_baker_anim_controller.h"

#include <limits>

#include "client/core/logger.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/base/record.h"
#include "engine/frame/time.h"
#include "engine/scene/scene_object.h"

namespace client {
namespace {

using engine::ShaderName;

constexpr float defaultCrossfadeDelay = 0.5f;  // seconds in which shaders may blend two clips
constexpr int modelQueue = 2100;

const ShaderName beginTimeName = "_BeginTime", startFrameName = "_StartFrame",
                 frameCountName = "_FrameCount", speedName = "_Speed";
// Shader properties with values of both parts, the body's first: first frames and frame
// counts; begin times and speeds.
const ShaderName updownFramesName = "_UpdownBeginParam1", updownTimesName = "_UpdownBeginParam2",
                 jointMatrixName = "_JointMatrix";

}  // namespace

SpriteBakerAnimController::SpriteBakerAnimController() {
  LUA_CONSTRUCTOR(SpriteBakerAnimController);
  join(engine::Pass::Follow);
  setOrder(std::numeric_limits<int>::max());  // runs after all that moves and scales the model
}

void SpriteBakerAnimController::Init() {
  LUA_METHOD(Init);
  // The flag is set before SetUp runs, so a setup that fails is logged once and not tried again in
  // the next life.
  if (!std::exchange(isSetUp_, true)) SetUp();
  UpdateShadowStyle();
  curPointShadowAlpha_ = 1;
  ResetAlpha();
  SetSelectEffect(false);
  SetBulletTimeEffect(false);
  if (BigWorldManager::Instance()->IsInShootModel()) {
    transform()->setLocalRotation(engine::Quat::identity);
  }
}

void SpriteBakerAnimController::SetUp() {
  LUA_METHOD(SetUp);
  place_ = transform();
  meshRenderer_ = object()->get<engine::MeshRenderer>();
  if (!meshRenderer_) {
    Logger::LogError("SpriteBakerAnimController.__InitRenderParams _meshRenderer == null");
    return;
  }
  shareMaterial_ = meshRenderer_->sharedMaterial();
  if (!shareMaterial_) {
    Logger::LogError("初始化 模型材质空 (the soldier's renderer has no material)");
    return;
  }
  // This changes the shared material, and with it all models that use it. A renderquque of 5 gives
  // queue 2105.
  if (renderquque != -1) shareMaterial_->setQueue(renderquque + modelQueue);
  // Read once from the material; from then on it decides which set of properties WriteClip fills.
  upDown_ = shareMaterial_->keyword("_UPDOWN_ANIM_ON");
  FindShadows();
}

void SpriteBakerAnimController::Disable() {
  LUA_METHOD(Disable);
  // With None noted, the first clip of the next life counts as a change even if it is the one that
  // played last. Otherwise Play would return early and write nothing.
  currSelectType_.fill(AnimType::None);
  matrix4X4_ = engine::Mat4::identity;
  curPointShadowAlpha_ = 1;
  isCustomUseBakeShadow_ = true;
  for (const Ref<AnimationFrameInfo>& clip : AnimFrameInfo) {
    // The next role begins with the whole model.
    if (clip) clip->layer = static_cast<int>(AnimLayer::Layer0);
  }
}

void SpriteBakerAnimController::Destroy() {
  LUA_METHOD(Destroy);
  // Without a living event manager there is nothing to unsubscribe from.
  if (auto events = EventManager::InstanceIfAlive()) {
    for (EEventType event : {EEventType::ArmShadowStyleChange, EEventType::LockPointShadowEvent,
                             EEventType::CancelLockPointShadowEvent}) {
      events->RemoveListener(event, {this, &SpriteBakerAnimController::OnShadowStyleChange});
    }
  }
  AnimFrameInfo.clear();
  meshRenderer_ = shadowRenderer_ = none;
  shareMaterial_ = transparentMat_ = none;
  bakeShadow_ = simpleShadow_ = none;
  select_ = timeEffect_ = false;
}

void SpriteBakerAnimController::onDestroy() {
  LUA_METHOD(onDestroy);
  // Covers a model that is destroyed without a call of Destroy; after such a call this run finds
  // the references already dropped.
  Destroy();
}

// How clips are played.

bool SpriteBakerAnimController::Play(AnimType type, int offset, float speed, AnimLayer layer) {
  LUA_METHOD(Play, type, offset, speed, layer);
  // A factor on the clip's own speed: a clip of Speed 2 played at 1.5 runs at 3.
  animSpeed_ = speed;
  if (!SelectClip(type, layer)) return false;
  // The cast makes a negative type a huge index, so it ends here too. A null entry or one without
  // frames gets past this check and is refused by CrossPlay without a log.
  if (static_cast<size_t>(type) >= AnimFrameInfo.size()) {
    Ref<engine::SceneObject> role = object()->parent() ? object()->parent()->parent() : none;
    Logger::LogError((role ? role->name() : "") + " 动作没有" + engine::enumName(type) +
                     "重新导出 (its baked clips lack this one: export them again)");
    return false;
  }
  // CrossPlay has no parameter for the part and reads it from the clip's entry, so it must be
  // stored first.
  if (AnimationFrameInfo* clip = Clip(type)) clip->layer = static_cast<int>(layer);
  return CrossPlay(type, offset, defaultCrossfadeDelay);
}

// Notes which clip a part plays. False when it plays that clip already.
bool SpriteBakerAnimController::SelectClip(AnimType type, AnimLayer layer) {
  LUA_METHOD(SelectClip, type, layer);
  if (layer == AnimLayer::Layer0) {
    std::array<AnimType, 2> both{type, type};
    // Layer0 means the whole model, so the clip counts as playing only if both parts had it. With
    // clip A on the body and B on the child, A for Layer0 is still a change.
    return std::exchange(currSelectType_, both) != both;
  }
  // Parts 1 and 2 stand at index 0 and 1; `at` throws for a layer beyond them.
  return std::exchange(currSelectType_.at(static_cast<int>(layer) - 1), type) != type;
}

bool SpriteBakerAnimController::CrossPlay(AnimType type, int offset, float crossDelay) {
  LUA_METHOD(CrossPlay, type, offset, crossDelay);
  if (!IsAnimAvailable(type)) return false;
  const AnimationFrameInfo& clip = *Clip(type);
  // An offset moves the beginning into the past, so that the shader finds the clip already at that
  // frame. At time 10, an offset of 15 frames gives a begin time of 9.5.
  float now = engine::Time::now(), begin = now - static_cast<float>(offset) / framesPerSecond;
  curAnimParam_ = {begin, clip.StartFrame,  clip.FrameCount, clip.Speed,
                   begin, now + crossDelay, clip.layer};
  // Must come before WriteClip, which reads a split model's values from `parts_`.
  if (upDown_) UpdateParts();
  // Drops whatever was set since the last clip, so all that should last has to be written again
  // before Show.
  block_->clear();
  WriteClip(block_);
  if (curAlpha_ != 1) WriteAlpha();  // the model stays as transparent as it was
  Show();
  if (!shadowRenderer_) return true;
  // The shadow's block isn't cleared, so properties that WriteClip doesn't write stay in it.
  WriteClip(shadowBlock_);
  ShowShadow();
  return true;
}

void SpriteBakerAnimController::UpdateParts() {
  LUA_METHOD(UpdateParts);
  const AnimStateParam& clip = curAnimParam_;
  Part part{clip.BeginTime, clip.StartFrame, clip.FrameCount, clip.Speed * animSpeed_};
  // A clip for the whole model goes to both parts. One for a single part leaves the begin time and
  // frames of the other alone, so that one isn't restarted.
  if (clip.animLayer == 0) {
    parts_[1] = parts_[2] = part;
  } else {
    parts_.at(clip.animLayer) = part;
  }
}

void SpriteBakerAnimController::WriteClip(const Ref<engine::PropertyBlock>& block) const {
  LUA_METHOD(WriteClip, block);
  // Both parts are written even if only one has changed, because they share vectors. A body with
  // 20 frames from 10 and a child with 30 from 40 give (10, 40, 20, 30).
  if (upDown_) {
    const Part &body = parts_[1], &child = parts_[2];
    block->set(
        updownFramesName,
        engine::Vec4{static_cast<float>(body.startFrame), static_cast<float>(child.startFrame),
                     static_cast<float>(body.frameCount), static_cast<float>(child.frameCount)});
    block->set(updownTimesName,
               engine::Vec4{body.beginTime, child.beginTime, body.speed, child.speed});
    block->set(jointMatrixName, matrix4X4_);
  } else {
    block->set(beginTimeName, curAnimParam_.BeginTime);
    block->set(startFrameName, curAnimParam_.StartFrame);
    block->set(frameCountName, curAnimParam_.FrameCount);
    block->set(speedName, curAnimParam_.Speed * animSpeed_);
  }
  WriteLooks(block);
}

void SpriteBakerAnimController::Show() {
  LUA_METHOD(Show);
  if (meshRenderer_) meshRenderer_->setBlock(*block_);
}

void SpriteBakerAnimController::SetSpeed(float fspeed, AnimLayer layer) {
  LUA_METHOD(SetSpeed, fspeed, layer);
  // Taken as it is, without the clip's own speed or `animSpeed_`. An unsplit model returns to
  // their product with the next clip.
  parts_.at(static_cast<int>(layer)).speed = fspeed;
  engine::ShaderValue speed = fspeed;
  if (upDown_) speed = engine::Vec4{parts_[0].speed, parts_[1].speed, parts_[2].speed, 0};
  block_->set(speedName, speed);
  Show();
  if (!shadowRenderer_) return;
  shadowBlock_->set(speedName, speed);
  ShowShadow();
}

void SpriteBakerAnimController::Rotate(engine::Quat rotation) {
  LUA_METHOD(Rotate, rotation);
  if (!meshRenderer_) {
    Logger::LogError("Rotate 动画 _meshRenderer 丢失 (the soldier has lost its renderer)");
    return;
  }
  if (!upDown_) return;
  // Kept in a field because CrossPlay clears the block, and WriteClip then writes the turn again.
  // It lasts until Disable sets the identity.
  matrix4X4_ = engine::moveTurnScale({}, rotation, engine::Vec3::one);
  block_->set(jointMatrixName, matrix4X4_);
  Show();
  if (!shadowRenderer_) return;
  shadowBlock_->set(jointMatrixName, matrix4X4_);
  ShowShadow();
}

// The table of frames: where each clip stands in the baked animation.

std::string SpriteBakerAnimController::slip() const {
  LUA_METHOD(slip);
  for (size_t i = 0; i < AnimFrameInfo.size(); ++i) {
    if (!AnimFrameInfo[i]) continue;  // the model has no such clip
    const auto place = static_cast<AnimType>(i), type = AnimFrameInfo[i]->CurAnimType;
    // Only entries with frames can be played, so the others may name any type. The first mismatch
    // is reported, and an empty text means that there is none.
    if (AnimFrameInfo[i]->FrameCount > 0 && type != place)
      return "the clip " + engine::enumName(type) + " stands in the place of " +
             engine::enumName(place) + ", which it plays";
  }
  return "";
}

// The entry of a clip; null when the model has no such clip.
AnimationFrameInfo* SpriteBakerAnimController::Clip(AnimType type) const {
  // A negative type becomes a huge index and so gives null as well.
  auto index = static_cast<size_t>(type);
  return index < AnimFrameInfo.size() ? AnimFrameInfo[index].get() : nullptr;
}

bool SpriteBakerAnimController::IsAnimAvailable(AnimType type) const {
  LUA_METHOD(IsAnimAvailable, type);
  // An entry with 0 frames counts as missing, just like a null one.
  return GetFrameCount(type) > 0;
}
bool SpriteBakerAnimController::IsHaveAnim(AnimType type) const {
  LUA_METHOD(IsHaveAnim, type);
  return GetFrameCount(type) > 0;
}
float SpriteBakerAnimController::GetPlayTime(AnimType type) const {
  LUA_METHOD(GetPlayTime, type);
  return static_cast<float>(GetFrameCount(type)) / framesPerSecond * GetSpeed(type);
}
int SpriteBakerAnimController::GetFrameCount(AnimType type) const {
  LUA_METHOD(GetFrameCount, type);
  const AnimationFrameInfo* clip = Clip(type);
  // With 0 frames for a missing clip, IsAnimAvailable turns false and GetPlayTime gives 0, so
  // callers need no check for null.
  return clip ? clip->FrameCount : 0;
}
float SpriteBakerAnimController::GetSpeed(AnimType type) const {
  LUA_METHOD(GetSpeed, type);
  const AnimationFrameInfo* clip = Clip(type);
  return clip ? clip->Speed : 1;
}

REGISTER_TYPE(SpriteBakerAnimController);

}  // namespace client
