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

// The camera of the mini-game. It follows the hero, runs where the level script sends it, and shakes. It hangs below
// an object that moves and turns; only shakes and the field of view are its own.
class ShootCameraManager : public ModuleManager<ShootCameraManager> {
 public:
  void Start() override;
  void Destroy() override;

  void Init();  // for a level
  void QuitLevel();
  Ref<engine::Camera> GetCurCamera();
  float GetCameraEulerY() const;
  void SetCameraEulerY(float eulerY);
  void SetFollowCharacter(const Ref<engine::SceneObject>& character);
  void SetFollowEnable(bool follow);
  void FollowHero();  // in the camera's own step

  // Scripted runs, only while it doesn't follow. Each part begins and lasts so many seconds.
  void MoveCamera(ECameraOperation type, float pos, engine::Vec3 targetPos, float duration1,
                  float anglePos, engine::Vec3 angle, float duration2, float fPos, float fov,
                  float duration3, const Delegate<void()>& completeBack);
  void MoveCameraToBoss(const Ref<MapEventNode>& node);
  bool IsIntroducing() const;  // a boss. Its end lets the battle go on
  void ResetFollowCameraPos(float speed, const Delegate<void()>& completeBack);
  void Hold(bool on);  // the runs under way, while the level is paused
  void CameraShakeById(int id);

  // On the ground.
  engine::Vec3 GetCameraWorldPos(engine::Vec2 screenPos) const;
  std::vector<engine::Vec3> GetCameraViewPos() const;  // the corners of the screen
  engine::Box GetCameraViewBounds() const;

  static inline std::string cameraShakeConfigPath = "asset/shoot_camerashake_config";
  engine::Vec3 offset;  // from the hero
  float eulerY = 0;     // how the level looks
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
  bool isHome_ = false;  // from a run: it stays with the hero until it is told where to go
  std::vector<Weak<engine::Tween>> runs_;
  std::array<Weak<engine::Tween>, 3> latest_;     // for each part
  std::vector<Delegate<void()>> waiting_;         // runs that begin after the introductions
  std::vector<Ref<MapEventNode>> introductions_;  // of bosses: the present one, and those that wait
  HeldAsset shakeAsset_;
  std::unordered_map<int, CameraShakeInfo> cameraShakeConfig;
  std::optional<CameraShakeInfo> currCameraShakeInfo;
  engine::Vec3 _cameraEuler;  // at rest, as the field of view
  float _cameraFov = 0;
};

}  // namespace client::Vorn::ShootingGame
