/*
 * Keeps the level's camera with the hero, hands it over to scripted moves and boss introductions,
 * and lays shakes on top. Init records the camera, its parent and their values at rest, and
 * QuitLevel puts these back. FollowHero sets the parent's place outright, so it works only while
 * `_bFollow` or `isHome_` is set and no boss is introduced. Scripted moves are sequences from
 * NewRun whose tweens pass through Add, where the latest move of a part wins. While
 * `introductions_` holds a node, MoveCamera and ResetFollowCameraPos queue in `waiting_`, which
 * the end of the last introduction empties.
 */
#include "client/shooter/show/shoot_camera_manager.h"

#include "client/assets/asset_system.h"
#include "client/core/logger.h"
#include "client/core/lua_event_key.h"
#include "client/core/manager_bodies.h"
#include "client/core/slips.h"
#include "client/core/twins.h"
#include "client/scene/camera_manager.h"
#include "client/shell/game_settings.h"
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/script/map_event_show.h"
#include "client/shooter/script/player_loans.h"
#include "engine/base/log.h"
#include "engine/scene/pace.h"
#include "engine/scene/scene.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(CameraShakeScriptObj);

using engine::Ease;
using engine::Sequence;
using engine::Transform;
using engine::Vec2;
using engine::Vec3;

namespace {

// Init turns this by the level's heading to get `offset`. With `eulerY` 0 and the hero at (5, 0,
// 3), the camera's parent stands at (5, 11, -7.6).
const Vec3 behind{0, 11, -10.6f};  // the camera's place behind and above the hero
// An introduction clears this bit from the camera's layers; the end of the last introduction or
// QuitLevel sets it again.
const int shownLayer = engine::Layers::bit(0);

void Notify(const Args& values) { TellOfLevel(LuaEventKey::ShootingGameEvent, values); }

}  // namespace

std::string CameraShakeScriptObj::slip() const {
  LUA_METHOD(slip);
  return SlipOfTwins(cameraShakeInfos, "shakes", &CameraShakeInfo::id);
}

// Start and end of the camera manager

void ShootCameraManager::Start() {
  LUA_METHOD(Start);
  // A second Start while the asset is still held loads nothing; Destroy releases it.
  if (!shakeAsset_) shakeAsset_.Load(cameraShakeConfigPath, this, &ShootCameraManager::OnShakes);
}

bool ShootCameraManager::OnShakes(const Ref<CameraShakeScriptObj>& shakes) {
  LUA_METHOD(OnShakes, shakes);
  if (!shakes) {
    Res::AssetSystem::TellMissing(
        cameraShakeConfigPath,
        "子弹配置找不到：" + cameraShakeConfigPath + " (the table of camera shakes is missing)");
    return false;
  }
  for (const CameraShakeInfo& shake : shakes->cameraShakeInfos) {
    // The first record of an id wins: a later one with the same id is ignored, and so is a
    // repeated load of the table.
    cameraShakeConfig.try_emplace(shake.id, shake);
  }
  return true;
}

void ShootCameraManager::FollowHero() {
  LUA_METHOD(FollowHero);
  // This overwrites the place in each frame in which it runs, so a scripted move of the place
  // would not be seen unless both flags were off.
  if ((_bFollow || isHome_) && introductions_.empty() && followCharacter && _cameraParentTRS) {
    _cameraParentTRS->setPosition(followCharacter->transform()->position() + offset);
  }
}

void ShootCameraManager::QuitLevel() {
  LUA_METHOD(QuitLevel);
  followCharacter = none;
  _bFollow = isHome_ = false;
  // The end of an introduction looks for its node in this list. Finding none, it leaves battle and
  // panels alone and starts no further boss.
  introductions_.clear();
  waiting_.clear();
  currCameraShakeInfo.reset();
  // GetCurCamera may have found a camera without Init. Then there is no parent, and no angles or
  // field of view at rest were recorded that could be put back.
  if (!_camera || !_cameraParentTRS) return;
  // A shake that is still running would move the camera away again from the local position set
  // below.
  killAll(_camera->transform());
  // Hold(true) may have left the pace at 0, and the camera outlives the level.
  engine::setPace(_camera->object(), 1);
  _camera->transform()->setLocalPosition({});
  _camera->layers |= shownLayer;
  _camera->fieldOfView = _cameraFov;
  _cameraParentTRS->setEulerAngles(_cameraEuler);
}

void ShootCameraManager::Destroy() {
  LUA_METHOD(Destroy);
  // This needs `_camera` to put things back, so it comes before the camera is let go.
  QuitLevel();
  _camera = none;
  shakeAsset_.Release();
}

// Following the hero

void ShootCameraManager::Init() {
  LUA_METHOD(Init);
  _camera = CameraManager::Instance()->GetCurCamera();
  if (!_camera) return;
  _camera->object()->setActive(true);
  _cameraParentTRS = _camera->transform()->parent();
  // A camera without a parent is moved itself, so the rest of the class can go on working with
  // `_cameraParentTRS`.
  if (!_cameraParentTRS) _cameraParentTRS = _camera->transform();
  Vec3 angles = _cameraParentTRS->eulerAngles();
  // SetCameraEulerY only stores the heading, which takes effect here, so it has to be called
  // before Init. Angles and offset turn by the same amount, which keeps the hero in the same part
  // of the picture.
  _cameraParentTRS->setEulerAngles({angles.x, -eulerY, angles.z});
  offset = Turned(behind, -eulerY);
  // Read after the turn, so that introductions and ResetFollowCameraPos come back to the level's
  // heading and not to the angles the scene began with.
  _cameraEuler = _cameraParentTRS->eulerAngles();
  _cameraFov = _camera->fieldOfView;
}

Ref<engine::Camera> ShootCameraManager::GetCurCamera() {
  LUA_METHOD(GetCurCamera);
  if (!_camera) _camera = CameraManager::Instance()->GetCurCamera();
  return _camera;
}
float ShootCameraManager::GetCameraEulerY() const {
  LUA_METHOD(GetCameraEulerY);
  return eulerY;
}
void ShootCameraManager::SetCameraEulerY(float eulerY) {
  LUA_METHOD(SetCameraEulerY, eulerY);
  this->eulerY = eulerY;
}
void ShootCameraManager::SetFollowCharacter(const Ref<engine::SceneObject>& character) {
  LUA_METHOD(SetFollowCharacter, character);
  followCharacter = character;
}
bool ShootCameraManager::IsFollowing() const { LUA_GET(IsFollowing, _bFollow); }
void ShootCameraManager::SetFollowEnable(bool follow) {
  LUA_METHOD(SetFollowEnable, follow);
  _bFollow = follow;
  // Without this, switching the following off would have no effect after a scripted return,
  // because FollowHero also goes by `isHome_`.
  isHome_ = false;
}

// Scripted moves of the camera

bool ShootCameraManager::MayRun() const {
  LUA_METHOD(MayRun);
  if (_bFollow) Logger::LogError("The camera can't be sent away while it follows the hero");
  return !_bFollow && _cameraParentTRS && _camera;
}

// While a boss is introduced, other moves of the camera wait. Answers whether this move does.
bool ShootCameraManager::Awaits(const Delegate<void()>& run) {
  LUA_METHOD(Awaits, run);
  // The caller must return at once on true: `run` calls it again later, in the order in which the
  // moves came.
  if (IsIntroducing()) waiting_.push_back(run);
  return IsIntroducing();
}

// Begins a scripted move that ends with the level. Moves that are under way go on beside it.
Ref<Sequence> ShootCameraManager::NewRun() {
  LUA_METHOD(NewRun);
  Ref<Sequence> run = engine::sequence();
  run->owner(ShootGameManager::InstanceIfAlive());
  // Runs that are over or gone are dropped here, so the list that Hold goes through doesn't grow
  // over the level.
  std::erase_if(runs_, [](const auto& one) { return !one || !one->isActive(); });
  runs_.push_back(run);
  return run;
}
// The latest scripted move decides about a part (place, angles or field of view): an earlier one
// doesn't take the part back when the latest is over.
void ShootCameraManager::Add(const Ref<Sequence>& run, float at, Part part,
                             const Ref<engine::Tween>& tween) {
  LUA_METHOD(Add, run, at, part, tween);
  // The part changes hands when the tween starts, not when it is added: a move inserted at 2
  // seconds leaves an earlier move of the same part running for those 2 seconds. The callback
  // holds the tween weakly, since the tween owns the callback and would otherwise keep itself
  // alive.
  tween->onStart({this, [this, part, own = Weak<engine::Tween>(tween)] {
                    engine::kill(std::exchange(latest_[part], own));
                    // From here on FollowHero must not write the place, or it would undo the tween
                    // in each frame.
                    if (part == Place) isHome_ = false;
                  }});
  run->insert(at, tween);
}
void ShootCameraManager::Hold(bool on) {
  LUA_METHOD(Hold, on);
  for (const auto& run : runs_) {
    if (run) on ? run->pause() : run->play();
  }
  if (_camera) engine::setPace(_camera->object(), on ? 0 : 1);  // shakes of the camera stop, too
}

void ShootCameraManager::MoveCamera(ECameraOperation type, float pos, Vec3 targetPos,
                                    float duration1, float anglePos, Vec3 angle, float duration2,
                                    float fPos, float fov, float duration3,
                                    const Delegate<void()>& completeBack) {
  LUA_METHOD(MoveCamera, type, pos, targetPos, duration1, anglePos, angle, duration2, fPos, fov,
             duration3, completeBack);
  // This runs when the last introduction is over, and following may have been switched on by then.
  // MayRun would refuse the move without calling `completeBack`, so that case is settled before it
  // is asked.
  auto later = [=, this] {
    if (_bFollow) return completeBack();  // whoever has waited for the bosses goes on
    MoveCamera(type, pos, targetPos, duration1, anglePos, angle, duration2, fPos, fov, duration3,
               completeBack);
  };
  // MayRun comes first, so a move that is refused doesn't get into the queue.
  if (!MayRun() || Awaits({this, later})) return;
  using Run = ECameraOperation;
  // The parts run side by side, each from its own start. For MoveAndFov with `pos` 0, `duration1`
  // 2, `fPos` 1 and `duration3` 3, the place is reached after 2 seconds and the run ends after 4,
  // which is when `completeBack` is called.
  bool all = type == Run::All;
  Ref<Sequence> run = NewRun();
  if (all || type == Run::Move || type == Run::MoveAndRota || type == Run::MoveAndFov) {
    Add(run, pos, Place, engine::moveTo(_cameraParentTRS, targetPos, duration1));
  }
  if (all || type == Run::Rotation || type == Run::MoveAndRota || type == Run::FovAndRota) {
    Add(run, anglePos, Angles,
        engine::turnTo(_cameraParentTRS, angle, duration2)->ease(Ease::Linear));
  }
  bool turnsLens = all || type == Run::Fov || type == Run::MoveAndFov || type == Run::FovAndRota;
  if (turnsLens && fov > 0) {  // scripts may leave the field of view out
    Add(run, fPos, Lens, engine::fieldOfViewTo(_camera, fov, duration3));
  }
  run->onComplete(completeBack);
}

// Bosses are introduced one after another: the end of each introduction would give camera, controls
// and battle back.
void ShootCameraManager::MoveCameraToBoss(const Ref<MapEventNode>& node) {
  LUA_METHOD(MoveCameraToBoss, node);
  if (!MayRun()) return;
  // The node stays at the front until its introduction is over, which is what IsIntroducing tells.
  // If boss B comes during the introduction of A, the size is 2 and B only waits; the end of A
  // removes A and starts B.
  introductions_.push_back(node);
  if (introductions_.size() == 1) Introduce(node);
}
bool ShootCameraManager::IsIntroducing() const { LUA_GET(IsIntroducing, !introductions_.empty()); }
void ShootCameraManager::Introduce(const Ref<MapEventNode>& node) {
  LUA_METHOD(Introduce, node);
  using Key = ShootingGameEventKey;
  const Args& set = node->eveParams;
  Vec3 target = set.Get<Vec3>(1), angles = set.Get<Vec3>(2);
  float speed = set.Get<float>(0);
  // With speed 10, a target 20 units away and a stay of 3 seconds, `way` is 2 and `back` is 5. If
  // home is 30 units from the target, `wayBack` is 1.5, so the camera returns at twice the speed.
  float way = engine::divide(distance(_camera->transform()->position(), target), speed);
  float back = way + set.Get<float>(3);
  int boss = set.Get<int>(4);
  Args feature{Key::ShowBossInfo,       none,
               set.Get<std::string>(5), set.Get<std::string>(6),
               set.Get<std::string>(7), set.Get<std::string>(8)};
  // Fixed before the camera leaves. Without a hero it returns to where its parent stands now.
  Vec3 home = followCharacter ? followCharacter->transform()->position() + offset
                              : _cameraParentTRS->position();
  // The camera takes its time back from the boss, even if it was near him before.
  float wayBack = engine::divide(distance(target, home), speed) / 2;

  Ref<Sequence> run = NewRun();
  run->insertCallback(0, {this, [this] {
                            if (_camera) _camera->layers &= ~shownLayer;
                            ShootGameManager::Instance()->PauseBattle();
                            Notify({Key::ChangeMainPanel, none, false});
                            ShootGameManager::Instance()->ExitBulletTime();
                          }});
  Add(run, 0, Place, engine::moveTo(_cameraParentTRS, target, way));
  Add(run, 0, Angles, engine::turnTo(_cameraParentTRS, angles, way)->ease(Ease::Linear));
  // The boss is born 0.8 seconds before the camera arrives: at 1.2 for a way of 2 seconds, and at
  // once for a way of 0.5.
  run->insertCallback(std::max(way - 0.8f, 0.0f),
                      [boss] { DynamicUnitManager::Instance()->UnitBorn(boss); });
  run->insertCallback(way, [feature] { Notify(feature); });
  run->insertCallback(back, [] { Notify({Key::CloseBossInfo}); });
  // Starting the tween back clears `isHome_`, so it is set only on arrival. FollowHero still waits
  // until `introductions_` is empty.
  Delegate<void()> arrived{this, [this] { isHome_ = true; }};
  Add(run, back, Place, engine::moveTo(_cameraParentTRS, home, wayBack)->onComplete(arrived));
  Add(run, back, Angles,
      engine::turnTo(_cameraParentTRS, _cameraEuler, wayBack)->ease(Ease::Linear));
  run->onComplete({this, [this, node] {
                     node->isComplete = true;
                     if (std::erase(introductions_, node) == 0) return;  // the player has left
                     // The next introduction starts before anything is given back, so layer,
                     // battle and main panel stay as they are between two bosses.
                     if (!introductions_.empty()) return Introduce(introductions_.front());
                     if (_camera) _camera->layers |= shownLayer;
                     if (!IsLentToOther(EMapEventDoType::PauseLogic, node))
                       ShootGameManager::Instance()->ResumeBattle();
                     Notify({Key::ChangeMainPanel, none, true});
                     // The list is emptied before the calls, because a waiting move may lead to
                     // another introduction and to new entries, which would change the list under
                     // the loop. `introductions_` is empty by now, so Awaits lets the moves run.
                     for (const auto& waiting : std::exchange(waiting_, {})) waiting();
                   }});
}

// Moves the camera back to where it follows the hero from, wherever he goes meanwhile.
void ShootCameraManager::ResetFollowCameraPos(float speed, const Delegate<void()>& completeBack) {
  LUA_METHOD(ResetFollowCameraPos, speed, completeBack);
  // With nothing to move or nobody to return to, the script goes on at once instead of waiting for
  // a run that would not come.
  if (!_cameraParentTRS || !followCharacter) return completeBack();
  if (Awaits({this, [=, this] { ResetFollowCameraPos(speed, completeBack); }})) return;
  Vec3 home = followCharacter->transform()->position() + offset;
  // The time comes from the distance at the start: 15 units at speed 5 take 3 seconds. A speed of
  // 0 or less gives a move without duration.
  float seconds = speed > 0 ? distance(_cameraParentTRS->position(), home) / speed : 0;
  Ref<Sequence> run = NewRun();
  // The start is fixed, but the goal is read anew at each step. If home lies at x 10 and the hero
  // has gone 4 further by half of the way, the camera is at x 7 and not 5. At share 1 it is
  // exactly where FollowHero puts it, so there is no jump when `isHome_` takes over.
  auto approach = [place = _cameraParentTRS, from = _cameraParentTRS->position(),
                   hero = followCharacter, offset = offset](float share) {
    if (hero) place->setPosition(lerp(from, hero->transform()->position() + offset, share));
  };
  Add(run, 0, Place,
      engine::tweenTo<float>([] { return 0.0f; }, approach, 1, seconds)
          ->owner(_cameraParentTRS.lock())
          ->onComplete({this, [this] { isHome_ = true; }}));
  Add(run, 0, Angles, engine::turnTo(_cameraParentTRS, _cameraEuler, seconds)->ease(Ease::Linear));
  if (_camera) Add(run, 0, Lens, engine::fieldOfViewTo(_camera, _cameraFov, seconds));
  run->onComplete(completeBack);
}

void ShootCameraManager::CameraShakeById(int id) {
  LUA_METHOD(CameraShakeById, id);
  auto found = cameraShakeConfig.find(id);
  // Id 0 is passed over silently, and so is any id while the table is empty, as it is before it
  // has loaded.
  if (id != 0 && found == cameraShakeConfig.end() && !cameraShakeConfig.empty())
    TellDoubt("The table of camera shakes has no " + std::to_string(id));
  if (found == cameraShakeConfig.end() || !_bFollow || !_camera) return;
  const CameraShakeInfo& shake = found->second;
  // The vibrato serves as rank: while a shake with 20 runs, one with 10 is dropped, but another
  // with 20 replaces it.
  if (currCameraShakeInfo && currCameraShakeInfo->vibrato > shake.vibrato) return;
  currCameraShakeInfo = shake;
  Ref<Transform> place = _camera->transform();
  killAll(place);
  place->setLocalPosition({});  // otherwise the camera would stray when one shake follows another
  engine::Shaking how{.strength = shake.strength,
                      .vibrato = shake.vibrato,
                      .randomness = 0,
                      .fadesOut = shake.fadeOut};
  engine::shakePosition(place, shake.duration, how)->onComplete({this, [this] {
                                                                   // This gives up the rank, so that weaker shakes are
                                                                   // let in again.
                                                                   currCameraShakeInfo.reset();
                                                                   if (_camera)
                                                                     _camera->transform()
                                                                         ->setLocalPosition({});
                                                                 }});
}

// What the camera sees

Vec3 ShootCameraManager::GetCameraWorldPos(Vec2 screenPos) const {
  LUA_METHOD(GetCameraWorldPos, screenPos);
  if (!_camera) return {};
  Vec3 own = _camera->transform()->position();
  Vec3 way = normalized(_camera->screenToWorld({screenPos.x, screenPos.y, 1}) - own);
  // Follows the line of sight to the height 0. From (0, 10, 0) with the direction (0, -0.8, 0.6)
  // the quotient is -12.5, and the point is (0, 0, 7.5).
  return own - way * engine::divide(own.y, way.y);
}
std::vector<Vec3> ShootCameraManager::GetCameraViewPos() const {
  LUA_METHOD(GetCameraViewPos);
  const Vec2 screen = GameSettings::ScreenSize();
  // GetCameraViewBounds takes the first three corners by their index, so their order matters.
  return {GetCameraWorldPos({0, 0}), GetCameraWorldPos({0, screen.y}), GetCameraWorldPos(screen),
          GetCameraWorldPos({screen.x, 0})};
}
engine::Box ShootCameraManager::GetCameraViewBounds() const {
  LUA_METHOD(GetCameraViewBounds);
  std::vector<Vec3> corners = GetCameraViewPos();
  Vec3 low = corners.at(0), far = corners.at(1), end = corners.at(2);
  // The width is that of the far edge. With corners (-4, 0, -5), (-8, 0, 7) and (8, 0, 7) the size
  // is (16, 0, 12), the middle (0, 0, 1) and the half size (8, 0, 6).
  Vec3 size{length(far - end), 0, std::abs(low.z - far.z)};
  return {end - size / 2, size / 2};
}

REGISTER_TYPE(CameraShakeScriptObj);

}  // namespace client::Vorn::ShootingGame

// Explicit instantiation generates the members of both templates here. C++ allows it only in a
// namespace that encloses the template, so it stands outside the game's namespace.
template class client::ManagerBase<client::Vorn::ShootingGame::ShootCameraManager>;
template class client::ModuleManager<client::Vorn::ShootingGame::ShootCameraManager>;
