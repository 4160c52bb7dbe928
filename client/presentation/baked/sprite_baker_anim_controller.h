#pragma once
#include <array>
#include <vector>

#include "client/core/event_manager.h"
#include "client/presentation/baked/animation_frame_info.h"
#include "engine/graphics/property_block.h"
#include "engine/graphics/renderer.h"

namespace client {

namespace TelmToolkit {
class TelmPropsBlock;
}

// The clip that is shown, as the model's shader reads it.
struct AnimStateParam {
  float BeginTime = 0;  // game time at which the first frame was shown, or would have been
  int StartFrame = 0;
  int FrameCount = 0;
  float Speed = 0;
  // Time in which shaders may blend this clip with the last one.
  float CrossBeginTime = 0, CrossEndTime = 0;
  int animLayer = 0;  // the part that plays the clip, an AnimLayer
};
BOOST_DESCRIBE_STRUCT(AnimStateParam, (),
                      (BeginTime, StartFrame, FrameCount, Speed, CrossBeginTime, CrossEndTime,
                       animLayer))

// Plays the clips of a model whose animation is baked into a texture. No vertex moves here:
// the shader picks the pose by a few properties of the renderer beside this component, written
// when a clip begins. Below the component may stand a baked shadow, which plays the same
// clips, and a simple one, a blob on the ground. Each concern has a source file of its own.
class SpriteBakerAnimController : public engine::Component {
 public:
  SpriteBakerAnimController();

  // Called before each life of a pooled model, and after it.
  void Init();
  void Disable();
  void Destroy();  // ends the model for good

  static constexpr float framesPerSecond = 30;  // the rate of all clips

  // Plays a clip. Offsets are frames. False when the part plays that clip already, or the model has
  // no such clip.
  bool Play(AnimType type, int offset, float speed, AnimLayer layer);
  // Plays a clip without a look at what is playing. The time to blend is for shaders that do.
  bool CrossPlay(AnimType type, int offset, float crossDelay);
  bool IsAnimAvailable(AnimType type) const;
  bool IsHaveAnim(AnimType type) const;
  float GetPlayTime(AnimType type) const;  // the clip's length in seconds
  int GetFrameCount(AnimType type) const;
  float GetSpeed(AnimType type) const;
  void SetSpeed(float fspeed, AnimLayer layer);  // a speed in place of the clip's own
  void Rotate(engine::Quat rotation);            // turns the child part of a split model

  // Transparency of the model: a fade begins with RepareAlpha and ends with ResetAlpha.
  void RepareAlpha();
  void SetAlpha(float alpha);
  void ResetAlpha();

  // How selected models look, and all models in bullet time.
  void SetSelectEffect(bool isSelect);
  void SetBulletTimeEffect(bool isBulletTime);

  // The model's shadow.
  void SetCustomBakeShadow(bool isUse);  // whether this role may have the baked shadow
  void UpdatePointShadowAlpha();
  void OnShadowStyleChange(const Ref<IMessage>& message);

  std::vector<Ref<AnimationFrameInfo>> AnimFrameInfo;  // clips by AnimType
  int renderquque = 0;  // added to the queues of the materials; -1 leaves them alone
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(SpriteBakerAnimController, (engine::Component), (AnimFrameInfo, renderquque),
                       (), ())

 protected:
  void follow() override;
  void onDestroy() override;

 private:
  struct Part {
    float beginTime = 0;
    int startFrame = 0, frameCount = 0;
    float speed = 0;
  };

  void SetUp();
  bool SelectClip(AnimType type, AnimLayer layer);
  AnimationFrameInfo* Clip(AnimType type) const;
  void UpdateParts();
  void WriteClip(const Ref<engine::PropertyBlock>& block) const;
  void WriteLooks(const Ref<engine::PropertyBlock>& block) const;
  void WriteAlpha();
  // Hand the shader values to the renderers of model and shadow.
  void Show();
  void ShowShadow();

  void LogMissingMaterial() const;

  void FindShadows();
  void UpdateShadowStyle();
  bool IsUseBakeShadow() const;

  // In each frame only these fields of thousands of models are read, so they stand together.
  Ref<engine::Transform> place_, simpleShadow_;
  float curPointShadowAlpha_ = 1;  // alpha of the simple shadow, by the model's height
  bool isBakeShadow_ = false;      // whether the baked shadow is shown

  bool isSetUp_ = false;
  Ref<engine::MeshRenderer> meshRenderer_;
  Ref<engine::PropertyBlock> block_ = New<engine::PropertyBlock>();

  // Clips of the body and of the child part.
  std::array<AnimType, 2> currSelectType_{AnimType::None, AnimType::None};
  float animSpeed_ = 1;
  AnimStateParam curAnimParam_;
  bool upDown_ = false;          // whether the model is split
  std::array<Part, 3> parts_{};  // the model's parts by AnimLayer; the first has only a speed
  engine::Mat4 matrix4X4_ = engine::Mat4::identity;

  Ref<engine::Material> shareMaterial_;
  Ref<engine::Material> transparentMat_;  // shared by all models of this material

  engine::Color normalColor_{1, 1, 1, 1};  // the rim's colour before the selection
  float normalFresnelPower_ = 0;
  int normalFresnel_ = 0;
  bool select_ = false, timeEffect_ = false;

  Ref<engine::Transform> bakeShadow_;
  Weak<TelmToolkit::TelmPropsBlock> shadowProps_;
  Ref<engine::MeshRenderer> shadowRenderer_;  // the renderer of the shadow that is shown
  Ref<engine::PropertyBlock> shadowBlock_ = New<engine::PropertyBlock>();
  bool isCustomUseBakeShadow_ = true;
  float curAlpha_ = 1;  // alpha of the model and its shadow
};

}  // namespace client
