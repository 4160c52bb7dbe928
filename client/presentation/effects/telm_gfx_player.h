#pragma once
#include <string>
#include <vector>

#include "client/core/event_manager.h"
#include "engine/motion/emitter.h"
#include "engine/scene/component.h"

namespace client::TelmToolkit {

BOOST_DEFINE_FIXED_ENUM_CLASS(GFXQuality, int, Low, Medium, High)

// Plays the objects and particles of an effect together. They stand in three levels of detail, though
// any quality plays all three.
class TelmGFXPlayer : public engine::Component {
 public:
  // One level: its objects and particles start together, at once or a few in each frame.
  class GFXLevel : public Object {
   public:
    GFXLevel();

    void Init(bool isUseBatch);
    void Play();
    void PlayDirect();
    void Stop();
    void StopDirect(bool isForce);
    // As it looks after so many seconds, the same each time.
    void Simulate(float time);
    void SetRunSpeed(float speed);
    void ResetRunSpeed();  // as it was made
    void GoOn();           // its endless particles, which have stopped while nobody saw them
    void EndIfOver();      // so that it can begin anew
    void OnDestroy();

    // For the rules to fill.
    void RegisterBatch();
    void UnRegisterBatch();

    int Uid() const;  // under which its starts wait for their frame; -1 when it has ended

    std::vector<Weak<engine::Emitter>> pss;
    std::vector<Weak<engine::SceneObject>> res;
    float maxDuration = 0;  // seconds; -1: it goes on
    bool IsUseBatch = false;
    bool _isRegisterBatch = false;
    std::vector<int64_t> _batchIds;
    BOOST_DESCRIBE_CLASS(GFXLevel, (Object),
                         (pss, res, maxDuration, IsUseBatch, _isRegisterBatch, _batchIds), (), ())

   private:
    void Withdraw();

    int uid_;
    bool isPlay_ = false;
    std::vector<float> ownSpeeds_;  // while they are changed
  };

  void Init();
  // With no more than the quality that the game shows at present. Without `playDirect` it starts over
  // the next frames.
  void Play(int quality, bool playDirect);
  void Play();  // as well as effects look at present, over the next frames
  void Stop();
  void SetRunSpeed(float speed);
  void ResetRunSpeed();
  void UnRegisterBatch();
  void OnQualityChange(const Ref<IMessage>& message);

  // For who makes templates: fills a level with the particles of these objects and all below them.
  void OnPrePlay(const std::vector<Ref<engine::SceneObject>>& objects, const Ref<GFXLevel>& item);
  float GetMaxDuration(const std::vector<Ref<engine::Emitter>>& particleSystems) const;
  void RunTimeContextMenuPlayHigh();
  void RunTimeContextMenuPlayMiddle();
  void RunTimeContextMenuPlayLow();

  GFXQuality Quality = GFXQuality::Medium;                   // that it plays with
  std::vector<Weak<engine::SceneObject>> Low, Medium, High;  // from which the levels were made
  float maxDuration = 0;                                     // seconds; -1: it goes on
  bool IsAutoPlay = false;                                   // whenever it is switched on
  bool IsNeedGrab = false;            // draws with the picture of what lies behind it
  bool IsStatic = false;              // its levels may be batched
  bool affectedByTerrainLOD = false;  // the camera's height lowers the quality
  bool allowDisable = false;          // below the lowest quality it doesn't play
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

  bool isPlay_ = false;         // as far as the quality allows it
  int lastSetPlayQuality_ = 2;  // as it was asked for
};

}  // namespace client::TelmToolkit
