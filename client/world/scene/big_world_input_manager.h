#pragma once
#include <array>
#include <optional>
#include <vector>

#include "client/core/module_manager.h"
#include "client/scene/card_touches.h"
#include "client/world/scene/ievent_cast_handler.h"

namespace engine {
class Camera;
}

namespace client {

class TransAgent;
enum class CamEnum;

// Turns touches into moves of the world's camera and of what stands in the world, and tells the
// rules. It runs ahead of the camera in every frame.
//
// What a touch does, what it meets and the camera's directed moves have a source file each.
class BigWorldInputManager : public ModuleManager<BigWorldInputManager> {
 public:
  void Start() override;
  void End() override;
  void Tick(float deltaTime) override;
  void MoveCamera(float deltaTime);  // moves the camera by what the fingers have done
  // Lets go of what the player is pressing, as a second finger does.
  void OnApplicationPause(bool isPause);
  // The finger that drags an army out of a list drags it over the map from now on.
  void SetUiDargLegion(int64_t uid);
  // An actor that leaves the world may return as another one, which the finger doesn't hold.
  static void ForgetActor(const Ref<LActor>& actor);
  void SetLuaEventInterval(int tickNum);

  // Moves of the camera (big_world_input_moves.cpp). One to a place loads the map there first. With
  // `isWaitAoi` it also waits until the rules have the server's data of a place outside the view;
  // only the latest move waits.
  void MoveCameraToWorldPos(engine::Vec3 worldPos, const Delegate<void()>& finishCb,
                            const Delegate<void()>& breakCb, bool isWaitAoi);
  bool CheckWaitAoiData(engine::Vec3 worldPos, const Delegate<void()>& finishCb,
                        // Whether the camera's move waits for the server's data.
                        const Delegate<void()>& breakCb, bool isWaitAoi);
  void OnRecevieWaitAoiData();
  void OnCancelWaitAoi();
  void MoveCameraToHeight(float height, const Delegate<void()>& finishCb,
                          const Delegate<void()>& breakCb, bool isWaitAoi);
  void TrackWorldTransform(const Ref<TransAgent>& agent, float damp, float height);
  void ClearTrackObj();
  // Stops following an actor, who may return as another one.
  static void ForgetTracked(const Ref<TransAgent>& agent);
  void MoveCamraToDir(float deltaTime);  // towards the finger, which drags something to the edge
  void LimitCamHeight(bool shouldLimit, float min, float max);
  bool isCurCameraMoving() const;
  // Called when the mode has changed; does nothing until the rules replace it.
  void UpdateCameraController();

  // What lies under a point of the screen (big_world_input_rays.cpp). Marks that are being
  // placed come first, then endless land, fog, actors, and the ground. `rayCastAll` asks for all
  // actors there.
  WorldRayTarget OnRayToWorld(const Ref<engine::Camera>& camera, engine::Vec2 screenPos,
                              std::vector<Ref<LActor>>& targetListActor, Out<engine::Vec3> rayPoint,
                              bool canRayFog, bool rayCastAll);
  bool RayFog(const Ref<engine::Camera>& camera, engine::Vec2 screenPos, bool sendMsg);
  Ref<LActor> CheckRayInMarkActor(const Ref<engine::Camera>& camera, engine::Vec2 screenPos);
  Ref<LActor> CheckRayInEndlessActor(const Ref<engine::Camera>& camera, engine::Vec2 screenPos);
  Ref<LActor> RayWorldGameActor(const Ref<engine::Camera>& camera, engine::Vec2 screenPos,
                                bool bRayCastAll, std::vector<Ref<LActor>>& allRayLActorList);
  bool RayToTerrian(const Ref<engine::Camera>& camera, engine::Vec2 screenPos,
                    Out<engine::Vec3> rayPoint);
  // The object under the finger, as found by those who find actors low over a city.
  Ref<engine::SceneObject> rayWorldNodeObject(Out<engine::Vec3> point);
  Ref<engine::SceneObject> CheckRayInCardBlock(const Ref<engine::Camera>& camera,
                                               engine::Vec2 screenPos);
  // Registers who finds actors under a finger. There is a list for low over the player's own city,
  // and one for elsewhere, and each goes by its place there. -1 leaves a list alone, and one that
  // stands in a list already stays where it is.
  void RegisterEventModule(const Ref<IEventCastHandler>& module, int cityIndex, int worldIndex);

  Weak<LActor> pressActor;  // actor under the finger since the press
  // Between these heights of the camera a press on the ground is told.
  int pressTerrainLow = 0, pressTerrainHight = 0;
  int tickCount = 0;  // frames of the moving camera since its place was told
  BOOST_DESCRIBE_CLASS(BigWorldInputManager, (ModuleManager<BigWorldInputManager>),
                       (pressActor, pressTerrainLow, pressTerrainHight, tickCount), (), ())

 private:
  struct CameraWaitMoveData {
    engine::Vec3 TargetWorldPos;
    Delegate<void()> FinishCB, BreakCB;
  };

  void Press(const Ref<engine::Camera>& camera);
  void Drag(float deltaTime);
  void Pinch();
  void Release(const Ref<engine::Camera>& camera);
  void LetGo();
  void ReleaseOnWorld(const Ref<engine::Camera>& camera);
  bool ChooseArmy();
  void ReleaseOnUI();
  void GlideTo(engine::Vec3 place, float longest, const Delegate<void()>& finish,
               const Delegate<void()>& broken);

  // The present touch
  bool pressInUI_ = false;                  // the touch began over the user interface
  bool pressRay_ = false;                   // the touch began in the world
  bool screenMoving_ = false;               // the touch has dragged
  bool isScreenScaled_ = false;             // the touch has pinched
  WorldRayTarget landedOn_{};               // what the touch met first
  engine::Vec3 landedAt_;                   // the bare ground that the touch met first
  std::vector<Ref<LActor>> rayCastActors_;  // actors that the touch met last
  CardTouches cards_;
  CamEnum seen_{};  // the camera mode that shows the player the scene; none behind a panel

  // The camera's moves
  bool cameraNeedUpdate_ = false;   // the camera moves in this frame
  bool cameraMovingToDir_ = false;  // the camera moves towards the screen's edge
  bool isCameraLastMove_ = false;   // the camera was to move in the frame before
  int tickInterval_ = 10;           // frames until the moving camera's place is told again
  std::optional<CameraWaitMoveData> cameraWaitMoveData_;

  std::array<Weak<IEventCastHandler>, 3> cityHandlers_;
  std::array<Weak<IEventCastHandler>, 2> worldHandlers_;
};

}  // namespace client
