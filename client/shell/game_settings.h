#pragma once
#include "client/core/object.h"
#include "engine/math/math.h"

namespace client {

// How the client uses the screen: landscape only, at a normal frame rate that rises for a while
// when the player moves the camera. The world's land is baked only while the camera stands still.
class GameSettings {
 public:
  // The longer and the shorter side of the screen in pixels, however the device reports them.
  static int GetScreenWidth();
  static int GetScreenHeight();
  static engine::Vec2 ScreenSize();  // width and height
  // Keeps the screen awake and in landscape.
  static void InitDevice();
  // Lets the game go on in the background, where it loads at high priority.
  static void InitApplication();
  // Lets the screen turn between the two landscape positions.
  static void SetRotation();
  static void OnAppResume();

  static void SetDefualtFrameRate(int normal, int high);
  static void SetFrameRate(int rate);
  static int CurFrameCount();  // the rate set last, 0 before the first
  static void InnerSetGameFrameRate(int rate);

  // Asks for the high frame rate, or with `isForce` for the normal one at once. The
  // high rate falls back by itself two seconds after the last request.
  static void UseHighFrameRate(bool enable, bool isForce);
  static void EnableDynamicFrameRate(bool enable);  // whether the high rate may fall back
  static void UseDynamicShadow();
  static void UseMixShadow();
  // Holds any frame rate until CancelLock.
  static void LockFrameRate(int rate);
  static void CancelLock();

  // For those who move the world's camera: asks for the frame rate and tells of the move.
  static void BigWorldHighFrameRate(bool enable, bool isForce);
  static void OnWorldCameraMove();
  static void OnCameraIdle();
  static void SetBigWorldLandBakeEnable(bool enable);
  static void RebakeBigWorldLand();

  // These checks of the frame rate are called every frame, in this order.
  static void CheckHighFrameRate();
  static void CheckDragIdle();

  static inline int normalFrameRate = 30;
  static inline int highFrameRate = 60;
  static constexpr float HighFrameRateTimeDuration = 2;  // seconds until the high rate falls back
  BOOST_DESCRIBE_CLASS(GameSettings, (),
                       (normalFrameRate, highFrameRate, HighFrameRateTimeDuration), (), ())

 private:
  static constexpr float _dragCameraIdleTime = 1;  // seconds of stillness until the land is baked

  static inline int frameCount_ = 0;
  static inline float lastUseHighTime_ = 0;  // game time of the last request for the high rate
  static inline bool useHighFrameRate_ = false;
  static inline bool isLockFrame_ = false;
  static inline bool enableDynamicFrameRate_ = true;
  static inline bool isCameraMove_ = false;  // the camera moves, and so the land isn't baked
  static inline float dragCameraTime_ = 0;   // game time of the last move or drag
};

}  // namespace client
