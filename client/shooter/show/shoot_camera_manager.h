#pragma once
#include <array>
#include <unordered_map>

#include "client/assets/held_asset.h"
#include "client/core/module_manager.h"
#include "client/shooter/script/map_event_records.h"
#include "client/shooter/show/camera_shake.h"
#include "engine/graphics/camera.h"
#include "engine/motion/tween.h"

namespace client::Vorn::ShootingGame {

// The camera of the shooting game. It follows the hero, moves as the level's script says, and
// shakes. The camera hangs below an object that moves and turns; only shakes and the field of view
// are its own.
class ShootCameraManager : public ModuleManager<ShootCameraManager> {
 public:
  void Start() override;
  void Destroy() override;

  void Init();  // called when a level starts
  void QuitLevel();
  Ref<engine::Camera> GetCurCamera();
  float GetCameraEulerY() const;
  void SetCameraEulerY(float eulerY);
  void SetFollowCharacter(const Ref<engine::SceneObject>& character);
  void SetFollowEnable(bool follow);
  void FollowHero();  // called in the frame's step for cameras

  // Moves the camera as a script says, but only while it doesn't follow the hero. Place, angles and
  // field of view each have a start and a duration in seconds.
  void MoveCamera(ECameraOperation type, float pos, engine::Vec3 targetPos, float duration1,
                  float anglePos, engine::Vec3 angle, float duration2, float fPos, float fov,
                  float duration3, const Delegate<void()>& completeBack);
  void MoveCameraToBoss(const Ref<MapEventNode>& node);
  bool IsFollowing() const;    // whether it follows the hero
  bool IsIntroducing() const;  // whether a boss is introduced; the battle goes on afterwards
  void ResetFollowCameraPos(float speed, const Delegate<void()>& completeBack);
  void Hold(bool on);  // stops scripted moves while the level is paused, or lets them go on
  void CameraShakeById(int id);

  // The point on the ground that is seen at a point of the screen.
  engine::Vec3 GetCameraWorldPos(engine::Vec2 screenPos) const;
  std::vector<engine::Vec3> GetCameraViewPos() const;  // the screen's corners on the ground
  engine::Box GetCameraViewBounds() const;

  static inline std::string cameraShakeConfigPath = "asset/shoot_camerashake_config";
  engine::Vec3 offset;  // the camera's distance from the hero
  float eulerY = 0;     // the heading of the level's view, in degrees
  BOOST_DESCRIBE_CLASS(ShootCameraManager, (ModuleManager<ShootCameraManager>),
                       (cameraShakeConfigPath, offset, eulerY, _camera, _cameraParentTRS,
                        followCharacter, _bFollow, cameraShakeConfig, currCameraShakeInfo,
                        _cameraEuler, _cameraFov),
                       (), ())

 private:
  enum Part { Place, Angles, Lens };

  void Introduce(const Ref<MapEventNode>& node);
  bool OnShakes(const Ref<CameraShakeScriptObj>& shakes);
  bool MayRun() const;
  bool Awaits(const Delegate<void()>& run);
  Ref<engine::Sequence> NewRun();
  void Add(const Ref<engine::Sequence>& run, float at, Part part, const Ref<engine::Tween>& tween);

  Weak<engine::Camera> _camera;
  Weak<engine::Transform> _cameraParentTRS;
  Weak<engine::SceneObject> followCharacter;
  bool _bFollow = false;
  // Back from a scripted move: the camera stays with the hero until it is told where to go.
  bool isHome_ = false;
  std::vector<Weak<engine::Tween>> runs_;
  std::array<Weak<engine::Tween>, 3> latest_;  // the latest move of each part
  // Scripted moves that wait until all bosses are introduced.
  std::vector<Delegate<void()>> waiting_;
  // Bosses: the one being introduced, and those that wait.
  std::vector<Ref<MapEventNode>> introductions_;
  HeldAsset shakeAsset_;
  std::unordered_map<int, CameraShakeInfo> cameraShakeConfig;
  std::optional<CameraShakeInfo> currCameraShakeInfo;
  engine::Vec3 _cameraEuler;  // angles at rest; `_cameraFov` is the field of view at rest
  float _cameraFov = 0;
};

}  // namespace client::Vorn::ShootingGame
