/*
 * Loads, shows and moves the models that show where an aimed skill will hit, and decides whether
 * the aim is valid. PreLoadResByType starts the loads for the skill slots, and a model that
 * arrives is copied, hidden, then shown if the current aim wants it. During an aim OnSkillDrag
 * hands the goal to the function for the skill's type, which sets isValid_ and, where the skill
 * goes to a place, place_; ReleaseSkill uses both. Towers snap to a grid that may be turned, so
 * points are turned back around mapPlace_, snapped, and turned forward again.
 */
#include "client/assets/res_manager.h"
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/content/box_rect.h"
#include "client/shooter/content/process_line.h"
#include "client/shooter/content/shoot_skill_manager.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
#include "client/shooter/level/game_define.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/shoot_camera_manager.h"
#include "client/ui/panels/ui_helper.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "engine/scene/navigation.h"
#include "engine/scene/scene.h"

namespace client::Vorn::ShootingGame {

using engine::MeshRenderer;
using engine::SceneObject;
using engine::Vec3;

namespace {

constexpr float above = 0.05f;  // height of the previews over the ground

int LayerOf(bool visible) {
  // Previews are hidden by a change of layer, so their objects stay alive and can still be moved.
  // A negative layer number becomes 0.
  return std::max(
      0, engine::Layers::number(visible ? GameDefine::DEFAULT : GameDefine::INVISIBLE_LAYER));
}

bool IsFree(const BoxRect& place, const std::vector<BoxRect>& towers) {
  return std::ranges::none_of(towers,
                              [&](const BoxRect& one) { return BoxRect::Intersects(place, one); });
}

}  // namespace

// The map's own grid, on which towers stand

Vec3 ShootSkillReleaseManager::RotateAngle(float angle, Vec3 rotaPos, Vec3 originPos) const {
  LUA_METHOD(RotateAngle, angle, rotaPos, originPos);
  // Turns rotaPos around originPos in the ground plane; the opposite angle undoes the turn in x
  // and z. The heights of both points are added, so a caller that needs an exact height flattens
  // the points first or sets the height afterwards.
  Vec3 turned = Turned(OnGround(rotaPos - originPos), angle);
  return Vec3{turned.x, rotaPos.y, turned.z} + originPos;
}
Vec3 ShootSkillReleaseManager::AdjustPos(Vec3 pos) const {
  LUA_METHOD(AdjustPos, pos);
  float unit = GameDefine::UNIT_LENGTH;
  // Rounds down to the low corner of a cell, below zero too: with cells of 1, 2.7 becomes 2 and
  // -0.3 becomes -1. A point on a turned map must be turned back first, or the corners wouldn't
  // match its grid.
  return {std::floor(pos.x / unit) * unit, pos.y, std::floor(pos.z / unit) * unit};
}
bool ShootSkillReleaseManager::CheckPointInArea(Vec3 position) const {
  LUA_METHOD(CheckPointInArea, position);
  // A point counts as ground when the navigation mesh has a place within 0.2 of it.
  return engine::Navigation::nearest(OnGround(position), 0.2f).has_value();
}
BoxRect ShootSkillReleaseManager::Footprint(Vec3 centre, int width, int height) const {
  LUA_METHOD(Footprint, centre, width, height);
  constexpr float gap = 0.1f;  // lets towers stand side by side
  // Two towers of width 1 whose centres are 1 apart become 0.9 wide each, so 0.1 lies between them
  // and they don't intersect. The rectangles are turned with the map.
  return {{centre.x, centre.z}, width - gap, height - gap, mapAngle_};
}
std::vector<BoxRect> ShootSkillReleaseManager::Towers() const {
  LUA_METHOD(Towers);
  std::vector<BoxRect> towers;
  auto all = CharacterManager::Instance()->GetAllTower();
  if (!all) return towers;
  for (const auto& tower : *all) {
    const CharacterInfo& info = tower->characterInfo;
    towers.push_back(Footprint(PlaceOf(tower), info.towerWidth, info.towerHeight));
  }
  return towers;
}
bool ShootSkillReleaseManager::CheckAreaValid(Vec3 pos, int width, int height) const {
  LUA_METHOD(CheckAreaValid, pos, width, height);
  float unit = GameDefine::UNIT_LENGTH;
  for (int i = 0; i < width; ++i) {
    for (int j = 0; j < height; ++j) {
      // Tests the middle of each cell. The offsets are centred on pos: a width of 2 gives -0.5 and
      // 0.5 cells, a width of 3 gives -1, 0 and 1. They are laid out unturned and then turned
      // around pos with the map.
      Vec3 cell = pos + Vec3{i + (1 - width) * 0.5f, 0, j + (1 - height) * 0.5f} * unit;
      if (!CheckPointInArea(RotateAngle(mapAngle_, cell, pos))) return false;
    }
  }
  return IsFree(Footprint(pos, width, height), Towers());
}

// Models of the previews, loaded once for a level

void ShootSkillReleaseManager::PreLoadResByType() {
  LUA_METHOD(PreLoadResByType);
  using Self = ShootSkillReleaseManager;
  // The previews of towers have the same index as the slots. The deque grows at its end, which
  // leaves the references that running loads hold intact.
  auto skills = ShootSkillManager::Instance()->activeSkillList;
  while (towers_.size() < skills->size()) towers_.emplace_back();
  for (size_t slot = 0; slot < skills->size(); ++slot) {
    const SkillInfo& info = *(*skills)[slot]->info;
    switch (static_cast<SkillReleaseType>(info.releaseType)) {
      case SkillReleaseType::PutTower:
        Load(towers_[slot],
             CharacterManager::Instance()->GetCharacterConfigById(info.param1).modelPath,
             {this, [this, slot](const Ref<engine::Template>& res) {
                LoadedTowerRes(res, static_cast<int>(slot));
              }});
        Load(footprint_, "Models/Prefabs/shoot_selected", {this, &Self::LoadedTowerGridRes});
        MakeGrid();
        break;
      case SkillReleaseType::Aoe:
        Load(area_, "Models/Prefabs/gfx_xadorn_yq_01", {this, &Self::LoadedAoeRes});
        [[fallthrough]];
      case SkillReleaseType::Select:
        Load(line_, "Models/Prefabs/shootSkillLine", {this, &Self::LoadedSkillLineRes});
        break;
      case SkillReleaseType::Direction:
        Load(arrowHead_, "Models/Prefabs/gfx_xadorn_yq_02", {this, &Self::LoadedDirectHeadRes});
        Load(arrowLine_, "Models/Prefabs/gfx_xadorn_yq_03", {this, &Self::LoadedDirectLineRes});
        break;
      default: break;
    }
  }
  // Counts once more after the loads have started, for a level whose slots need no model and for
  // loads that answered before later ones had begun.
  Loaded();
}

void ShootSkillReleaseManager::Load(Preview& preview, const std::string& path,
                                    const Delegate<void(const Ref<engine::Template>&)>& take) {
  LUA_METHOD(Load, preview, path, take);
  if (preview.path == path && (preview.asset || path.empty())) return;
  // The slot had another tower before, whose model goes.
  if (preview.object) engine::destroy(preview.object.lock());
  Answered(preview);
  preview = {};
  preview.path = path;
  if (path.empty()) return;
  // Set before the load starts, so that an answer that comes at once finds the flag and clears it.
  preview.isAwaited = true;
  preview.asset.Load(path, this, [this, take, &preview](const Ref<engine::Template>& model) {
    Answered(preview);  // counts the model first, since whoever takes it may fail, or end the level
    take(model);
    return static_cast<bool>(model);
  });
}
// The level's start waits no longer for this model. It doesn't wait for downloads either.
void ShootSkillReleaseManager::Answered(Preview& preview) {
  LUA_METHOD(Answered, preview);
  if (std::exchange(preview.isAwaited, false)) Loaded();
}
void ShootSkillReleaseManager::LoadedTowerRes(const Ref<engine::Template>& res, int index) {
  LUA_METHOD(LoadedTowerRes, res, index);
  Make(towers_.at(index), res);
}
void ShootSkillReleaseManager::LoadedTowerGridRes(const Ref<engine::Template>& res) {
  LUA_METHOD(LoadedTowerGridRes, res);
  Make(footprint_, res);
}
void ShootSkillReleaseManager::LoadedSkillLineRes(const Ref<engine::Template>& res) {
  LUA_METHOD(LoadedSkillLineRes, res);
  Make(line_, res);
}
void ShootSkillReleaseManager::LoadedAoeRes(const Ref<engine::Template>& res) {
  LUA_METHOD(LoadedAoeRes, res);
  Make(area_, res);
  // AimArea overwrites the scale for some skills, so the model's own size is kept for those that
  // use it unchanged.
  if (area_.object) areaSize_ = area_.object->transform()->localScale();
}
void ShootSkillReleaseManager::LoadedDirectHeadRes(const Ref<engine::Template>& res) {
  LUA_METHOD(LoadedDirectHeadRes, res);
  Make(arrowHead_, res);
}
void ShootSkillReleaseManager::LoadedDirectLineRes(const Ref<engine::Template>& res) {
  LUA_METHOD(LoadedDirectLineRes, res);
  Make(arrowLine_, res);
}

void ShootSkillReleaseManager::Make(Preview& preview, const Ref<engine::Template>& model) {
  LUA_METHOD(Make, preview, model);
  if (!model) {
    return engine::Log::error(
        "技能显示加载失败! (a model that shows where a skill goes is missing)");
  }
  Ref<SceneObject> object = copy(model);
  preview.object = object;
  SetBulletTimeEffect(object->transform());
  if (auto player = object->get<TelmToolkit::TelmGFXPlayer>()) {
    player->Init();
    player->Play();
  }
  ShowObject(preview, false);
  AllResLoaded();  // the model may be wanted already
}
void ShootSkillReleaseManager::Loaded() {
  LUA_METHOD(Loaded);
  loading_ = static_cast<int>(std::ranges::count(towers_, true, &Preview::isAwaited));
  for (const Preview* one : {&footprint_, &area_, &line_, &arrowHead_, &arrowLine_}) {
    loading_ += one->isAwaited;
  }
  PreLoadFinish = loading_ == 0;
}
void ShootSkillReleaseManager::SetBulletTimeEffect(const Ref<engine::Transform>& trans) {
  LUA_METHOD(SetBulletTimeEffect, trans);
  for (const auto& renderer : trans->object()->allInChildren<engine::Renderer>(true)) {
    if (renderer->sharedMaterial())
      renderer->material()->set("_GlobalDarknessEnabled", GameDefine::SINGLE_DARKNESS);
  }
}

void ShootSkillReleaseManager::DestroySkill() {
  LUA_METHOD(DestroySkill);
  if (skill_) CancelSkill();
  ExitBulletTime();  // the rules may have begun bullet time without a skill
  for (Preview* one : {&footprint_, &area_, &line_, &arrowHead_, &arrowLine_}) {
    // The copy is held weakly, so emptying the record alone would leave it in the scene. It has to
    // be destroyed as well.
    if (one->object) engine::destroy(one->object.lock());
    *one = {};
  }
  for (const Preview& tower : towers_) {
    if (tower.object) engine::destroy(tower.object.lock());
  }
  towers_.clear();
  DestroyMeshGrid();
  loading_ = 0;
  banRelease = PreLoadFinish = false;
}

// Showing and hiding the previews

void ShootSkillReleaseManager::CreateSkillReleasePreview() {
  LUA_METHOD(CreateSkillReleasePreview);
  AllResLoaded();
}
// Shows the preview of the aimed skill with those models that have come.
void ShootSkillReleaseManager::AllResLoaded() {
  LUA_METHOD(AllResLoaded);
  if (!skill_) return;
  int type = skill_->info->releaseType;
  // Colour and cells are set before the preview becomes visible, so it doesn't appear with those
  // of an earlier aim.
  if (Is(type, SkillReleaseType::Aoe)) SkillAoeChangeColor(isValid_);
  if (Is(type, SkillReleaseType::PutTower)) SetTowerBottomData();
  SetSkillEffectVisible(type, isShown_);
}

void ShootSkillReleaseManager::ShowObject(const Preview& preview, bool visible) const {
  LUA_METHOD(ShowObject, preview, visible);
  if (preview.object) UIHelper::SetLayer(LayerOf(visible), preview.object);
}

void ShootSkillReleaseManager::SetSkillEffectVisible(int type, bool visible) {
  LUA_METHOD(SetSkillEffectVisible, type, visible);
  switch (static_cast<SkillReleaseType>(type)) {
    case SkillReleaseType::PutTower:
      // After a tap only the grid shows, until a finger is there.
      for (size_t slot = 0; slot < towers_.size(); ++slot) {
        ShowObject(towers_[slot], visible && finger_ >= 0 && static_cast<int>(slot) == slot_);
      }
      ShowObject(footprint_, visible && finger_ >= 0);
      // Showing also rebuilds the grid for the present view and towers, which is too much work for
      // each frame.
      SetGridMeshVisible(visible);
      break;
    case SkillReleaseType::Aoe:
      ShowObject(area_, visible);
      SetSkillLineVisible(visible);
      break;
    case SkillReleaseType::Select: SetSkillLineVisible(visible); break;
    case SkillReleaseType::Direction:
      ShowObject(arrowHead_, visible);
      ShowObject(arrowLine_, visible);
      break;
    default: break;
  }
}

void ShootSkillReleaseManager::OnSkillDrag(Vec3 worldPos) {
  LUA_METHOD(OnSkillDrag, worldPos);
  // While the preview is hidden, place_ and isValid_ keep their last values, which is why
  // ReleaseSkill also tests isShown_.
  if (!skill_ || !isShown_) return;
  switch (static_cast<SkillReleaseType>(skill_->info->releaseType)) {
    case SkillReleaseType::PutTower:
      if (finger_ >= 0) AimTower(worldPos);
      break;
    case SkillReleaseType::Aoe: AimArea(worldPos); break;
    case SkillReleaseType::Direction: AimDirection(worldPos); break;
    case SkillReleaseType::Select: AimAtEnemy(worldPos); break;
    default: break;
  }
}

void ShootSkillReleaseManager::AimTower(Vec3 goal) {
  LUA_METHOD(AimTower, goal);
  engine::Vec2i cells = skill_->info->TowerCells();
  Vec3 size =
      Vec3{static_cast<float>(cells.x), 0, static_cast<float>(cells.y)} * GameDefine::UNIT_LENGTH;
  // Snaps the low corner, not the middle, so that even and odd sizes both cover whole cells. On an
  // unturned map with cells of 1, a goal at x = 3.7 gives a tower 2 wide the corner floor(2.7) = 2
  // and the middle 3, and one 1 wide the corner 3 and the middle 3.5.
  Vec3 corner = AdjustPos(RotateAngle(-mapAngle_, goal, mapPlace_) - size / 2);
  place_ = RotateAngle(mapAngle_, corner + size / 2 + Vec3{0, 0.015f, 0}, mapPlace_);
  if (static_cast<size_t>(slot_) < towers_.size() && towers_[slot_].object) {
    Ref<engine::Transform> tower = towers_[slot_].object->transform();
    tower->setPosition({place_.x, 0.3f, place_.z});
    tower->setEulerAngles({0, -135, 0});
  }
  if (footprint_.object) {
    Ref<engine::Transform> foot = footprint_.object->transform();
    Vec3 flat = OnGround(place_);
    // The footprint's object is placed by its low corner, not its middle, so the corner is worked
    // out unturned and then turned around the middle by the map's angle.
    foot->setPosition(RotateAngle(mapAngle_, flat - size / 2, flat) + Vec3{0, above, 0});
    foot->setEulerAngles({0, mapAngle_, 0});
  }
  SkillPutTowerChangeColor(CheckAreaValid(place_, cells.x, cells.y));
}

Ref<MeshRenderer> ShootSkillReleaseManager::FootprintCells() const {
  LUA_METHOD(FootprintCells);
  Ref<engine::Transform> ruler =
      footprint_.object ? UIHelper::FindChild("ruler", footprint_.object->transform()) : none;
  return ruler ? ruler->object()->get<MeshRenderer>() : none;
}
// Gives the square below an aimed tower as many cells as the tower takes.
void ShootSkillReleaseManager::SetTowerBottomData() {
  LUA_METHOD(SetTowerBottomData);
  auto grid = FootprintCells();
  if (!grid || !skill_) return;
  auto [width, height] = skill_->info->TowerCells();
  grid->mesh = Utils::CreateNormalGrid(width, height);
  if (auto material = grid->material()) {
    material->setMainTextureScale({static_cast<float>(width), static_cast<float>(height)});
    material->setKeyword("_FADEALPHA", false);
    material->set("_gridTest", 4.0f);
  }
  SkillPutTowerChangeColor(isValid_);
}
void ShootSkillReleaseManager::SkillPutTowerChangeColor(bool valid) {
  LUA_METHOD(SkillPutTowerChangeColor, valid);
  // Stores the validity that ReleaseSkill reads, not just a colour, and does so even while the
  // model is missing.
  isValid_ = valid;
  if (auto cells = FootprintCells()) cells->setValue("_Color", valid ? greenColor : redColor);
}

bool ShootSkillReleaseManager::IsInSight(Vec3 goal) const {
  LUA_METHOD(IsInSight, goal);
  return !ShootGameManager::Instance()->mapInfo->CheckPosByRay(PlaceOf(skill_->caster), goal);
}

void ShootSkillReleaseManager::AimArea(Vec3 goal) {
  LUA_METHOD(AimArea, goal);
  const SkillInfo& info = *skill_->info;
  Vec3 from = PlaceOf(skill_->caster);
  // Before there is a finger, the area lies straight ahead of the caster at the full distance, and
  // the goal that was passed in is ignored.
  if (finger_ < 0) goal = from + normalized(skill_->caster->Forward()) * info.releaseDistance;
  place_ = goal;
  SkillAoeChangeColor(CheckPointInArea(goal) && IsInSight(goal));
  DrawSkillLine(isValid_ ? info.releaseDistance : 0, from, goal);
  if (!area_.object) return;
  Ref<engine::Transform> circle = area_.object->transform();
  float radius = info.releaseParam2 / 2;
  // With releaseParam1 at 1, releaseParam2 is a diameter: 6 gives a scale of 3 in x and z.
  // Otherwise the model's own size is put back, since an earlier skill may have changed the scale.
  circle->setLocalScale(info.releaseParam1 == 1 ? Vec3{radius, 1, radius} : areaSize_);
  circle->setPosition(goal + Vec3{0, above, 0});
}
void ShootSkillReleaseManager::SkillAoeChangeColor(bool valid) {
  LUA_METHOD(SkillAoeChangeColor, valid);
  isValid_ = valid;
  auto renderer = area_.object ? area_.object->inChildren<MeshRenderer>(true) : none;
  if (renderer) renderer->setValue("_BaseColor", UIHelper::HexToColor(valid ? "87fffd" : "ff7365"));
}

void ShootSkillReleaseManager::AimDirection(Vec3 goal) {
  LUA_METHOD(AimDirection, goal);
  float reach = skill_->info->releaseParam1;
  Vec3 from = PlaceOf(skill_->caster);
  if (finger_ < 0) goal = from + normalized(skill_->caster->Forward()) * reach;
  place_ = goal;
  isValid_ = true;
  Vec3 way = goal - from;
  for (const Preview* part : {&arrowHead_, &arrowLine_}) {
    if (!part->object) continue;
    // Both parts sit at the end of the reach, however far away the finger is, and are turned to
    // the reverse of the way. With a reach of 5 they stand 5 from the caster, and the line is
    // scaled by 5 along its own z axis.
    part->object->transform()->setEulerAngles({0, Heading(-way), 0});
    part->object->transform()->setPosition(from + normalized(way) * reach + Vec3{0, above, 0});
  }
  if (arrowLine_.object) arrowLine_.object->transform()->setLocalScale({1, 1, reach});
}

void ShootSkillReleaseManager::AimAtEnemy(Vec3 goal) {
  LUA_METHOD(AimAtEnemy, goal);
  const SkillInfo& info = *skill_->info;
  Vec3 from = PlaceOf(skill_->caster);
  bool isNear = finger_ < 0;
  if (isNear) goal = from;
  // With a finger, foes within 2 of it are looked for; without one, those within the skill's
  // distance of the caster. The first one found is taken.
  auto found = Around(FoesOf(skill_->caster), goal, isNear ? info.releaseDistance : 2);
  Ref<ChaState> enemy = found.empty() ? none : found.front();
  Pick(enemy);
  if (enemy) goal = PlaceOf(enemy);
  bool isInSight = IsInSight(goal);
  isValid_ = enemy && isInSight;
  DrawSkillLine(isInSight ? info.releaseParam1 : 0, from, goal);
}
void ShootSkillReleaseManager::Pick(const Ref<ChaState>& enemy) {
  LUA_METHOD(Pick, enemy);
  Ref<ChaState> last = pressActor;
  // An aim comes here each frame, so the effects are switched just when the enemy changes.
  if (last == enemy) return;
  for (const auto& [one, glows] : {std::pair(last, false), std::pair(enemy, true)}) {
    if (!one) continue;
    one->ChangeTimeEffect(glows);
    one->ChangeSelectEffect(glows);
  }
  pressActor = enemy;
}

// Draws a line from the caster to the goal, in another colour beyond its reach.
void ShootSkillReleaseManager::DrawSkillLine(float validLength, Vec3 startPos, Vec3 endPos) {
  LUA_METHOD(DrawSkillLine, validLength, startPos, endPos);
  if (!line_.object) return;
  Vec3 way = endPos - startPos;
  Ref<engine::Transform> line = line_.object->transform();
  // The line's model runs along its own x axis: a way of (1, 0, 0) gives 0 degrees and (0, 0, 1)
  // gives -90.
  line->setEulerAngles({0, std::atan2(-way.z, way.x) * engine::radiansToDegrees, 0});
  line->setPosition({startPos.x, above, startPos.z});
  // Passes on the share out of reach: with a reach of 6 and a goal 8 away it is 1 - 6 / 8 = 0.25.
  // A reach of 0 gives 1, so the whole line shows as out of reach.
  SkillLineChangeColor(length(way), 1 - engine::divide(validLength, length(way), 1.0f));
}
void ShootSkillReleaseManager::SkillLineChangeColor(float length, float process) {
  LUA_METHOD(SkillLineChangeColor, length, process);
  auto line = line_.object ? line_.object->get<ProcessLine>() : none;
  if (line) line->SetLineData(length, process);
}
void ShootSkillReleaseManager::SetSkillLineVisible(bool visible) {
  LUA_METHOD(SetSkillLineVisible, visible);
  ShowObject(line_, visible);
}

// The grid over the visible ground, which shows where towers may stand

void ShootSkillReleaseManager::SetGridMeshVisible(bool show) {
  LUA_METHOD(SetGridMeshVisible, show);
  if (show) {
    RefreshMesh();
  } else if (grid_) {
    UIHelper::SetLayer(LayerOf(false), grid_->object());
  }
}

void ShootSkillReleaseManager::RefreshMesh() {
  LUA_METHOD(RefreshMesh);
  constexpr float mostCells = 128;
  std::vector<Vec3> corners = ShootCameraManager::Instance()->GetCameraViewPos();
  if (corners.empty()) return;
  // The box around the view is measured in the map's unturned frame, so that its sides run along
  // the grid.
  Vec3 low = RotateAngle(-mapAngle_, corners[0], mapPlace_), high = low;
  for (Vec3 corner : corners) {
    Vec3 own = RotateAngle(-mapAngle_, corner, mapPlace_);
    low = {std::min(low.x, own.x), 0, std::min(low.z, own.z)};
    high = {std::max(high.x, own.x), 0, std::max(high.z, own.z)};
  }
  Vec3 corner = AdjustPos(low);
  // Counts the columns from the snapped corner: with cells of 1, a box from 2.3 to 10.1 starts at
  // 2 and takes ceil(8.1) = 9. The clamp comes before the cast and limits the mesh to 128 by 128
  // cells when the view reaches far.
  xSize = static_cast<int>(std::clamp(std::ceil(high.x - corner.x), 1.0f, mostCells));
  ySize = static_cast<int>(std::clamp(std::ceil(high.z - corner.z), 1.0f, mostCells));
  Vec3 place = RotateAngle(mapAngle_, corner, mapPlace_);
  place.y = above;

  MakeGrid();
  // GenerateCreateMesh tests the cells from the grid's own position, so the grid must be moved
  // before it runs.
  grid_->transform()->setPosition(place);
  grid_->transform()->setEulerAngles({0, mapAngle_, 0});
  GenerateCreateMesh();
  UIHelper::SetLayer(LayerOf(true), grid_->object());
}
void ShootSkillReleaseManager::MakeGrid() {
  LUA_METHOD(MakeGrid);
  if (grid_) return;
  grid_ = engine::createObject("ShootGridMeshRoot")->add<MeshRenderer>();
  grid_->setEnabled(false);  // the grid is a white sheet until its texture has come
  UIHelper::SetLayer(LayerOf(false), grid_->object());
  ResManager::Instance()->AsynLoadShader(
      "Unlit/GPU_Transparent_color",
      {this, [this](const Ref<engine::Shader>& shader) { OnGridShader(shader); }});
}
void ShootSkillReleaseManager::OnGridShader(const Ref<engine::Shader>& shader) {
  LUA_METHOD(OnGridShader, shader);
  if (!shader || !grid_) return;
  auto material = New<engine::Material>(shader);
  material->setQueue(2780);
  grid_->setSharedMaterial(material);
  UpdateAlphaValue(0.6f);
  // A mesh made before the shader came had no material to scale the texture on, so it is made
  // again.
  if (grid_->mesh) GenerateCreateMesh();
  gridTexture_.Load("models/textures/buildingruler", this,
                    [this](const Ref<engine::Texture>& ruler) {
                      if (!ruler || !grid_) return false;
                      grid_->sharedMaterial()->setMainTexture(ruler);
                      grid_->setEnabled(true);
                      return true;
                    });
}

// Makes the grid's mesh, with the texture once in each cell.
void ShootSkillReleaseManager::GenerateCreateMesh() {
  LUA_METHOD(GenerateCreateMesh);
  if (!grid_) return;
  grid_->mesh = FreeCells(grid_->transform()->position(), xSize, ySize);
  if (auto material = grid_->sharedMaterial())
    material->setMainTextureScale({static_cast<float>(xSize), static_cast<float>(ySize)});
}
void ShootSkillReleaseManager::UpdateAlphaValue(float value) {
  LUA_METHOD(UpdateAlphaValue, value);
  if (grid_) grid_->setValue("_Alpha", std::clamp(value, 0.0f, 1.0f));
}
void ShootSkillReleaseManager::DestroyMeshGrid() {
  LUA_METHOD(DestroyMeshGrid);
  if (grid_) engine::destroy(grid_->object());
  grid_ = none;
  gridTexture_.Release();
}

// The mesh of the grid. Cells where no tower may stand are turned over, so nobody sees them.
Ref<engine::Mesh> ShootSkillReleaseManager::FreeCells(Vec3 corner, int columns, int rows) const {
  LUA_METHOD(FreeCells, corner, columns, rows);
  auto mesh = Utils::CreateNormalGrid(columns, rows);
  // Lays the grid on the ground.
  for (Vec3& vertex : mesh->vertices) vertex = {vertex.x, 0, vertex.y};
  const std::vector<BoxRect> towers = Towers();
  const Vec3 right = RotateAngle(mapAngle_, Vec3::right, {});
  const Vec3 ahead = RotateAngle(mapAngle_, Vec3::forward, {});
  BoxRect cell = Footprint(corner, 1, 1);
  // Relies on CreateNormalGrid listing the triangles row by row, in the order of the loops below.
  auto corners = mesh->triangles.begin();  // six corners for each cell
  for (int i = 0; i < rows; ++i) {
    for (int j = 0; j < columns; ++j, corners += 6) {
      // The mesh is relative to the grid's object, but ground and towers are tested in the world,
      // so the middle is worked out along the turned axes. On an unturned map, column 2 of row 0
      // lies at corner + (2.5, 0, 0.5).
      const Vec3 middle = corner + right * (j + 0.5f) + ahead * (i + 0.5f);
      cell.centerPos = {middle.x, middle.z};
      if (CheckPointInArea(middle) && IsFree(cell, towers)) continue;
      // Swapping two corners of a triangle reverses its winding: 0, 1, 2 becomes 0, 2, 1. Both
      // triangles of the cell must be swapped, or half of it would still show.
      std::swap(corners[1], corners[2]);
      std::swap(corners[4], corners[5]);
    }
  }
  mesh->computeNormals();
  return mesh;
}

}  // namespace client::Vorn::ShootingGame
