#pragma once
#include "client/presentation/baked/draw_data.h"

namespace client {

// Copies of a soldier's model, each in a clip of its own.
class SoldierDrawData : public DrawData {
 public:
  Ref<engine::PropertyBlock> ConvertAllToMPB() override;
  Ref<engine::PropertyBlock> ConvertToMPB(int key) override;
  const std::vector<engine::Mat4>& ConvertAllMatrix() override;

  Ref<engine::PropertyBlock> ConvertMPB;  // all copies' values; none before a conversion
  std::vector<float> timeOffset, animSpeed, frameCount, animAlpha, beginTime, endTime;
  BOOST_DESCRIBE_CLASS(SoldierDrawData, (DrawData),
                       (ConvertMPB, timeOffset, animSpeed, frameCount, animAlpha, beginTime,
                        endTime),
                       (), ())

 private:
  void ReadAll();
  void Read(size_t place);
  void Write();

  std::vector<int> readKeys_;  // the copies whose values stand in the lists
};

// The shadows of soldiers' models.
class SoldierShadowData : public SoldierDrawData {
 public:
  BOOST_DESCRIBE_CLASS(SoldierShadowData, (SoldierDrawData), (), (), ())
};

}  // namespace client
