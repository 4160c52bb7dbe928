#pragma once
#include <deque>

#include "client/core/object.h"
#include "client/scene/camera_messages.h"
#include "client/scene/trans_agent.h"
#include "engine/graphics/camera.h"
#include "engine/motion/tween.h"

namespace client {

constexpr float Radians(float degrees) { return degrees * engine::degreesToRadians; }

// Moves the camera of one mode. The ground is the plane y = 0, and the camera's local
// position its place on the map; its height decides its field of view and tilt. The
// ground under the centre of the screen stays inside `_viewArea`.
//
// `Tick` follows the fingers. Beside that the controller makes directed moves: glides,
// jumps, shakes, and dives, which are glides from above the level-of-detail control height.
//
// State and height rules, directed moves and touch motion have a source file each.
class SceneCameraController : public Object {
 public:
  // The dive that runs, or that ran last.
  struct LodTargetData {
    engine::Vec3 TargetPos;  // place where the dive is over
    float Process = 0;       // the height rate at the dive's end
    bool IsLodChangeDone = true;
    bool IsUpOrDown = false;  // whether the dive leads up
  };

  // How the height decides field of view and tilt (scene_camera_controller.cpp). Rates
  // run from 0 at the lowest height to 1 at the highest.
  float GetRatByHeight(float height) const;
  float GetCurrRat() const;
  float GetFovByRate(float rate) const;
  float GetRotateByRate(float rate) const;  // the tilt in degrees
  // Brings field of view and tilt in line with the height.
  virtual void UpdateCameraParams();
  // Brings field of view and tilt in line with the height at the end of this frame's motion.
  virtual void SetCameraParamsChange(bool scaleCamera);
  void UpdateCameraFarPlane(float distance);
  // How far the ground under the screen's centre lies ahead of a camera of this height.
  float CamOffsetZDueY(float offsetY) const;

  // The allowed area. AdjustView answers the position that keeps the screen's centre inside.
  void UpdateCameraViewCenter(engine::Vec3 position);
  engine::Vec3 AdjustView(engine::Vec3 position, Out<bool> clamped);
  engine::Vec3 AdjustView(engine::Vec3 position);
  // Where an elastic border pulls the camera.
  engine::Vec3 CheckSpringArea(Out<bool> needSpring);
  bool CheckIsOutBounds() const;
  // The lowest height that holds at this target. The target may be corrected.
  virtual float UpdateCameraHeight(engine::Vec3& targetPos);
  virtual void UpdateDragCameraHeight(engine::Vec3 targetPos, engine::Vec3& trackPos);

  // Directed moves (scene_camera_moves.cpp). A glide ends with its finish callback, or
  // with the other one when it is stopped or another move takes its place.
  bool SetTargetPos(engine::Vec3 position, const Delegate<void()>& finish,
                    const Delegate<void()>& broken);
  bool SetTargetPosWithResPos(engine::Vec3 source, engine::Vec3 target,
                              const Delegate<void()>& finish, const Delegate<void()>& broken);
  bool SetTargetHeight(float height, const Delegate<void()>& finish,
                       const Delegate<void()>& broken);
  // Announces a move that begins later, once the ground is there. What would end a glide ends
  // the wait, too. Answers the wait's number, by which EndWait tells whether it still holds.
  int AwaitMove(const Delegate<void()>& broken);
  bool EndWait(int wait);
  bool StopMoveCamera();
  // Each directed move begins with the first of these functions, and ends with the last.
  void TakeOver(Ref<TransAgent> followed);
  void StayHere();  // stays where a jump has led
  // Tells those who waited for the former move. With `moves`, at the end of the
  // camera's step, it also tells whatever else has changed.
  void Tell(bool moves = false);
  bool SetCameraMoveTime(float time, float distance);
  bool LookAtPosAndTarget(engine::Vec3 position, float height);
  bool TrackTransform(const Ref<TransAgent>& agent, float height, float damp);
  bool TrackTransform(const Ref<TransAgent>& agent, float damp);
  bool ClearTrackNodeObject();
  bool IsTracking(const Ref<TransAgent>& agent) const;
  bool IsSent() const;  // whether the camera glides somewhere, or follows somebody
  bool IsDiving() const;
  engine::Vec3 ShakenBy() const;
  bool ShakeCamera(float duration, float strength, int vibrato, const Delegate<void()>& finish);
  bool MoveCameraPosAndFov(float moveStart, engine::Vec3 targetPos, float moveDuration,
                           float rotateStart, engine::Vec3 targetEuler, float rotateDuration,
                           float fovStart, float targetFov, float fovDuration,
                           const Delegate<void()>& finish);
  void EndTweens();  // ends scripted moves and shakes
  void SendCameraDiveEvent(float height, bool isDive, bool isStop, bool isSendUpdateLod);
  void SendCamLongMoveEvent(bool isMoving);
  void SendNeedUpdateLod();

  // Moves by fingers (scene_camera_touch.cpp). The scene's input calls this every
  // frame, after UInput's Tick. True when the camera moved or must be looked at again.
  bool Tick(float deltaTime);
  virtual bool MoveCamera(float deltaTime);
  // Moves towards the finger at the screen's edge.
  void MoveCamraToDir(float deltaTime);
  bool StopCamera();
  float CameraScaleSpeed() const;
  // Called every frame by the mode's helper.
  virtual void FireCameraEvent();

  Ref<engine::Camera> Cam() const;
  void Cam(const Ref<engine::Camera>& camera);
  bool CanShakeCam() const;  // the player's choice, which is stored
  void CanShakeCam(bool can);

  bool LockCamPos = false;     // Tick leaves the camera alone
  bool FreezeCamMove = false;  // drags and pinches are ignored
  bool IsTick = false;         // whether the camera moved in the last Tick
  Delegate<void()> OnCameraParamChange;
  Delegate<void(float rate, float height)> OnNeedUpdateLod;

  // Limits of the camera, set by subclasses.
  engine::Rect _viewArea;
  float _bound = 0.3f;  // the margin with which subclasses build the area
  // The width of the elastic band inside the area's border. Up to 0.01 there is none.
  float springLength = 0;
  float MinCameraHeight = 0, MaxCameraHeight = 0;
  float MinFov = 4, MaxFov = 30;
  float MinRotaion = 46, MaxRotation = 46;

  // The present motion, for subclasses and for rules that replace a step of it.
  engine::Vec3 _smoothVelocity;
  engine::Vec3 _inertiaSpeed;  // speed after a drag, in units per second
  engine::Vec3 _trackPos;      // place where glides and drags take the camera
  bool _isMoving2Pos = false;  // whether a glide runs
  bool _needUpdate = false;  // whether the camera moved, or must be looked at again, in this frame
  bool _needUpdateCamParam = false;
  float _curMinHeight = 0;
  float _lerpValue = 0;  // way travelled along the line of a pinch
  BOOST_DESCRIBE_CLASS(SceneCameraController, (Object),
                       (LockCamPos, FreezeCamMove, IsTick, OnCameraParamChange, OnNeedUpdateLod,
                        _viewArea, _bound, springLength, MinCameraHeight, MaxCameraHeight, MinFov,
                        MaxFov, MinRotaion, MaxRotation, _smoothVelocity, _inertiaSpeed, _trackPos,
                        _isMoving2Pos, _needUpdate, _needUpdateCamParam, _curMinHeight, _lerpValue),
                       (), ())

 protected:
  explicit SceneCameraController(const Ref<engine::Camera>& camera);
  // For scenes beside the world map. Takes the lowest and the highest height and field
  // of view, the latter in degrees.
  SceneCameraController(const Ref<engine::Camera>& camera, engine::Vec2 heights, engine::Vec2 fovs,
                        float spring);

  Ref<engine::Transform> Place() const;  // the camera's transform
  // Begins a scripted flight. The next move ends the flight where the camera is, and
  // then `finish` is called, too.
  void Fly(const Ref<engine::Tween>& flight, const Delegate<void()>& finish);

  Weak<engine::Camera> camera_;
  LodTargetData diveTargetData_;
  float bigWorldCityHeight_ = 0;  // pinches are slower below this height
  float cameraCtrlHeight_ = 60;   // glides from above this height are dives
  float minScaleSpeed_ = 0, maxScaleSpeed_ = 0;

 private:
  bool IntersectPlane(const Ref<engine::Camera>& camera, engine::Vec3 position,
                      Out<float> distance);
  float LowestHeight() const;
  engine::Vec3 ToGround(engine::Vec3 position);  // puts the place under the screen's centre
  void GlideTo(engine::Vec3 place, const Delegate<void()>& finish, const Delegate<void()>& broken);
  void Rise(float height, const Delegate<void()>& finish, const Delegate<void()>& broken);
  void End(const Delegate<void()>& waiting);  // tells those who wait, after the change
  bool TellNextMove();
  void EndShake();
  void PlaceAt(engine::Vec3 position);

  // The branches of MoveCamera, one for each way to move.
  void Glide(float deltaTime);
  void Pinch();
  void LookFrom(engine::Vec3 position);
  void Drag(float deltaTime);
  engine::Vec3 FlingSpeed(float deltaTime) const;
  void Follow(float deltaTime);
  void Inertia(float deltaTime);
  void BottomSpring();

  // How the camera answers fingers. Rules that want it otherwise change these numbers.
  float dragSmoothTime_ = 0.001f;  // seconds in which the camera catches up with a drag
  float slowing_ = 0.1f;           // after a second the inertia has the square of this left
  float screenEdgeSpeed_ = 10;     // speed at the screen's edge, in units per second
  float scaleSpeed_ = 1;           // how much faster pinches are from high up

  float staticScaleSpeed_ = 0;
  float bottomSpringSpeed_ = 0;
  float camTanValue_;  // tangent that follows from the tilt at construction
  bool canShakeCam_ = true;
  float curFov_ = 0;
  // The ground under the screen's centre, for the position examined last.
  engine::Vec2 curViewArea_;

  float move2PosDur_ = 0.1f;  // smoothing time of a glide, in seconds
  float camDistance_ = 0.8f;  // a glide ends when its squared speed is below this
  // Whether both numbers above were set since the glide's last step, maybe for the next glide.
  bool isTimeOfNext_ = false;
  Delegate<void()> moveFinished_, moveBroken_;
  Delegate<void()> waitBroken_;
  int wait_ = 0;  // number of the latest wait
  struct Flight {
    Ref<engine::Tween> tween;
    Delegate<void()> finish;
  };
  std::vector<Flight> flights_;
  std::deque<Delegate<void()>> ends_;  // callbacks that are yet to be told
  bool isTelling_ = false, tellsMoves_ = false;
  // What the next step tells of moves and dives.
  bool isLongMove_ = false, isDiveNew_ = false, isDiveStopped_ = false;
  Ref<TransAgent> trackAgent_;  // the object that the camera follows
  float trackAgentHeight_ = 0;

  engine::Vec3 scaleBeginPoint_, scaleEndPoint_, scaleDir_{1, 1, 1};
  bool pinchReady_ = false;  // whether the line of the pinch is known
  float dragTime_ = 0;       // seconds since a drag began to move the camera
  // What the finger had gone before a drag, which counts in the drag's first frame.
  engine::Vec2 dragOffset_;

  Ref<LodDiveMsg> lodDiveMsg_ = New<LodDiveMsg>();
  Ref<LongMovMsg> longMoveMsg_ = New<LongMovMsg>();
  Ref<engine::Tween> shake_;
  engine::Vec3 shakeRest_;  // the place where a shake ends
};
BOOST_DESCRIBE_STRUCT(SceneCameraController::LodTargetData, (),
                      (TargetPos, Process, IsLodChangeDone, IsUpOrDown))

}  // namespace client
