#include "client/presentation/baked/animation_frame_info.h"

namespace client {

AnimationFrameInfo::AnimationFrameInfo(AnimType animType, int startFrame, int endFrame,
                                       int frameCount, float speed)
    : CurAnimType(animType),
      StartFrame(startFrame),
      EndFrame(endFrame),
      FrameCount(frameCount),
      Speed(speed) {
  LUA_CONSTRUCTOR(AnimationFrameInfo, animType, startFrame, endFrame, frameCount, speed);
}

}  // namespace client
