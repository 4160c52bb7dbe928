#pragma once
#include <string>
#include <vector>

#include "client/core/event_manager.h"
#include "engine/motion/emitter.h"
#include "engine/scene/component.h"

namespace client::TelmToolkit {

BOOST_DEFINE_FIXED_ENUM_CLASS(GFXQuality, int, Low, Medium, High)

// Plays the objects and particles of an effect together. They stand in three levels of
// detail, though any quality plays all three.
class TelmGFXPlayer : public engine::Component {
 public:
  // One level of detail: its objects and particles start together, at once or a few in each frame.
  class GFXLevel : public Object {
   public:
    GFXLevel();

    void Init(bool isUseBatch);
    void Play();
    void PlayDirect();
    void Stop();
    void StopDirect(bool isForce);
    // Shows the level as it looks after so many seconds, the same each time.
    void Simulate(float time);
    void SetRunSpeed(float speed);
    void ResetRunSpeed();  // gives the parts their own speeds back
    void GoOn();           // starts endless particles that stopped while nobody saw them
    void EndIfOver();      // ends a play that is over, so that it can begin anew
    void OnDestroy();

    // These methods do nothing until the rules replace them.
    void RegisterBatch();
    void UnRegisterBatch();

    int Uid() const;  // the number under which starts wait for their frame; -1 after the end

    std::vector<Weak<engine::Emitter>> pss;
    std::vector<Weak<engine::SceneObject>> res;
    float maxDuration = 0;  // seconds; -1 for an endless level
    bool IsUseBatch = false;
    bool _isRegisterBatch = false;
    std::vector<int64_t> _batchIds;
    BOOST_DESCRIBE_CLASS(GFXLevel, (Object),
                         (pss, res, maxDuration, IsUseBatch, _isRegisterBatch, _batchIds), (), ())

   private:
    void Withdraw();

    int uid_;
    bool isPlay_ = false;
    std::vector<float> ownSpeeds_;  // the parts' own speeds, while they are changed
  };

  void Init();
  // Plays the effect with this quality, or with the game's present one if that is lower. Without
  // `playDirect` its parts start over the next frames.
  void Play(int quality, bool playDirect);
  void Play();  // plays with the game's present quality, over the next frames
  void Stop();
  void SetRunSpeed(float speed);
  void ResetRunSpeed();
  void UnRegisterBatch();
  void OnQualityChange(const Ref<IMessage>& message);

  // For those who make templates: fills a level with the particles of these objects and
  // all below them.
  void OnPrePlay(const std::vector<Ref<engine::SceneObject>>& objects, const Ref<GFXLevel>& item);
  float GetMaxDuration(const std::vector<Ref<engine::Emitter>>& particleSystems) const;
  void RunTimeContextMenuPlayHigh();
  void RunTimeContextMenuPlayMiddle();
  void RunTimeContextMenuPlayLow();

  GFXQuality Quality = GFXQuality::Medium;  // the quality with which the effect plays
  std::vector<Weak<engine::SceneObject>> Low, Medium, High;  // objects that made the levels
  float maxDuration = 0;                                     // seconds; -1 for an endless effect
  bool IsAutoPlay = false;            // plays whenever the effect is switched on
  bool IsNeedGrab = false;            // draws with the picture of what lies behind the effect
  bool IsStatic = false;              // whether the levels may be batched
  bool affectedByTerrainLOD = false;  // the camera's height lowers the quality
  bool allowDisable = false;          // below the lowest quality the effect doesn't play
  Ref<GFXLevel> LODHigh = New<GFXLevel>(), LODMedium = New<GFXLevel>(), LODLow = New<GFXLevel>();
  BOOST_DESCRIBE_CLASS(TelmGFXPlayer, (engine::Component),
                       (Quality, Low, Medium, High, maxDuration, IsAutoPlay, IsNeedGrab, IsStatic,
                        affectedByTerrainLOD, allowDisable, LODHigh, LODMedium, LODLow),
                       (), ())

 protected:
  void onEnable() override;
  void onDisable() override;
  void onDestroy() override;

 private:
  template <class Call>
  void ForLevels(Call call);
  void FollowQuality(bool playDirect);
  void Rest();
  void LeaveGrab();

  bool isPlay_ = false;         // plays as far as the quality allows it
  int lastSetPlayQuality_ = 2;  // the quality that was asked for
};

}  // namespace client::TelmToolkit
