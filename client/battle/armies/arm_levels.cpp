// How closely armies show, by the bands of camera heights.
#include <limits>

#include "client/battle/armies/arm_manager.h"
#include "client/battle/soldiers/tracks/track_manager.h"
#include "client/city/buildings/building_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/slips.h"
#include "client/scene/camera_manager.h"
#include "client/scene/camera_messages.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/map/data/map_config_manager.h"

namespace client {

using Actors = GameDefine::LodActorType;

namespace {

// Start value of lodScale_ and also the foot of the ramp in ScaleFarModels, so far models have the
// same size before the first zoom and at the point where the ramp begins.
constexpr float smallestFarModel = 0.7f;

}  // namespace

// Reads the thresholds before it subscribes to the bands, because OnLodChange works with them.
// Another call needs ForgetLevels in between: it would append to the two lists of subscriptions,
// whose index has to stay the band.
void ArmManager::Init() {
  LUA_METHOD(Init);
  constexpr float seconds = 0.00001f;  // the rules count in hundred thousandths of a second
  Ref<LuaManager> rules = LuaManager::Instance();
  lodModelPath_ = rules->CallLuaStringFunc("GetArmLodChangeModel");
  lodScale_ = smallestFarModel;  // the size of far models until the player zooms
  // Reads single numbers out of a rule's answers. Numbers that the rule doesn't give
  // stay as they are.
  auto read = [&](const char* function, std::initializer_list<std::pair<size_t, int*>> numbers) {
    auto answer = rules->CallLuaFunc(function);
    engine::guarded(function, [&] {
      for (auto [index, number] : numbers) {
        if (answer && index < answer->size()) *number = answer->Get<int>(index);
      }
    });
  };
  // A band is compared with "less than". All bands are below the largest int, so without an answer
  // soldiers show however high the camera is. No band is below 0, so without an answer no
  // formation is thinned out.
  constexpr int nearest = 0, never = std::numeric_limits<int>::max();
  farOfPlayers_ = farOfMonsters_ = never;
  // The first number of the answer is for players and the third for monsters. The second isn't
  // read here.
  read("GetArmLodChangeLevel", {{0, &farOfPlayers_}, {2, &farOfMonsters_}});
  formationLodest_ = formationLod_ = nearest;
  read("FormationLodLevel", {{0, &formationLodest_}, {1, &formationLod_}});
  // An answer of 50000 becomes 0.5 seconds.
  soldierShowTime_ = rules->CallLuaFloatFunc("GetArmTurnShowTime") * seconds;
  soldierHideTime_ = rules->CallLuaFloatFunc("GetArmTurnHildTime") * seconds;

  // A flat list with two numbers for each band: band 0 takes entries 0 and 1, band 1 takes entries
  // 2 and 3.
  auto pairs = rules->Ask<std::vector<float>>("CaculateArmScale").value_or(std::vector<float>());
  Ref<LodManager> lods = LodManager::Instance();
  if (!pairs.empty() && std::ranges::count(pairs, 0) == std::ssize(pairs))
    TellSetting("CaculateArmScale: nobody sees armies of the scale 0");
  // Armies keep their size in the bands that the rule leaves out.
  Ref<MapLod> bands = MapConfigManager::Instance()->GetMapLod();
  // Fills up the list with its last number, so the scale stands still in the added bands. With 4
  // numbers and 6 bands it grows to max(2, 6) * 2 = 12 entries. An odd number at the end is cut
  // off when there are no more bands than pairs. The check for an empty list comes first because
  // back() needs an entry.
  if (bands && !pairs.empty())
    pairs.resize(std::max(pairs.size() / 2, bands->LodDatas.size()) * 2, pairs.back());
  for (int band = 0; band < static_cast<int>(pairs.size() / 2); ++band) {
    lods->InitScaleAction(band, Actors::ArmScale, pairs[band * 2], pairs[band * 2 + 1]);
    // Both lists get one entry in each round, so an entry's index is its band. ForgetLevels relies
    // on this to unsubscribe.
    scaleActions_.push_back(
        lods->RegisterActionActor(band, Actors::ArmScale, {this, &ArmManager::RushScale}));
    // OnLodChange takes an empty target name for "nothing to do", and doesn't look at what the
    // name says. The band's number serves as a name that isn't empty.
    lods->InitReplaceAction(band, Actors::Arm, std::to_string(band));
    levelActions_.push_back(
        lods->RegisterActionActor(band, Actors::Arm, {this, &ArmManager::OnLodChange}));
  }
  BigworldFogManager::Instance()->OnFogChange.add({this, &ArmManager::ResigionFog});
  Ref<EventManager> events = EventManager::Instance();
  events->AddListener(EEventType::OnCameraLodChange, {this, &ArmManager::OnCameraLodChange});
  events->AddListener(EEventType::CameraViewChange, {this, &ArmManager::OnCameraViewChange});
  events->AddListener(EEventType::ControlAdditiveSceneCam, {this, &ArmManager::OnCameraViewChange});
  if (auto quality = rules->GetLuaGlobalTable<LuaTable>("QualityConfig")) {
    simpleModeFun_ = quality.Get<Delegate<void(bool)>>("SimpleModeConfig");
  }
}

void ArmManager::ForgetLevels() {
  LUA_METHOD(ForgetLevels);
  // At the end of the program the other managers may have gone before this one, so they are asked
  // for only if they still live.
  if (auto lods = LodManager::InstanceIfAlive()) {
    for (size_t band = 0; band < levelActions_.size(); ++band) {
      lods->UnregisterActionActor(static_cast<int>(band), Actors::ArmScale, scaleActions_[band]);
      lods->UnregisterActionActor(static_cast<int>(band), Actors::Arm, levelActions_[band]);
    }
  }
  // With empty lists a second call unsubscribes nothing twice, and Init can fill them from band 0
  // again.
  scaleActions_.clear();
  levelActions_.clear();
  if (auto fog = BigworldFogManager::InstanceIfAlive()) {
    fog->OnFogChange.remove({this, &ArmManager::ResigionFog});
  }
}

void ArmManager::OnLodChange(LodChangeBehaviourEnum kind, const Ref<ActionReslut>& result) {
  LUA_METHOD(OnLodChange, kind, result);
  std::optional<LodData> band = LodManager::Instance()->GetCurLod();
  // The band comes from LodManager and not from the result. Several calls for the same band count
  // once.
  if (result->ReplaceTargetName.empty() || !band || band->Id == currLod_) return;
  // The step from -1 to the first band isn't a change that armies must hear of. From band 3 to
  // band 4 the flag is set, and LateUpdate passes it on.
  if (currLod_ != -1) hasNewLevel_ = true;
  currLod_ = band->Id;
  CaculateCurrType();
}

// Above the bands in which all armies show fewer soldiers, only players, gatherings and monsters
// have levels of their own. Armies of the tutorial and the endless land keep their last one.
void ArmManager::CaculateCurrType() {
  LUA_METHOD(CaculateCurrType);
  // With formationLodest_ 1 and formationLod_ 3, band 0 gives Lodest, bands 1 and 2 give Lod, and
  // from band 3 on the kinds are told apart below. Lodest is asked first, so it wins where both
  // hold.
  if (currLod_ < formationLodest_ || currLod_ < formationLod_) {
    Format level = currLod_ < formationLodest_ ? Format::Lodest : Format::Lod;
    for (int type = 0; type < static_cast<int>(ArmType::End); ++type) {
      typeFormat_[static_cast<ArmType>(type)] = level;
    }
    return;
  }
  // With a threshold of 5, band 4 is still Normal and band 5 is Disable.
  auto levelBelow = [this](int far) { return currLod_ < far ? Format::Normal : Format::Disable; };
  typeFormat_[ArmType::HUMEN] = typeFormat_[ArmType::Gather] = levelBelow(farOfPlayers_);
  typeFormat_[ArmType::MONSTER] = levelBelow(farOfMonsters_);
}

Format ArmManager::GetArmCurrForamtLevel(ArmType type) const {
  LUA_METHOD(GetArmCurrForamtLevel, type);
  auto found = typeFormat_.find(type);
  Format level = found == typeFormat_.end() ? Format::Normal : found->second;
  // Simple mode replaces the levels that show soldiers, but not Disable: armies that are too far
  // away stay without soldiers.
  return isSimple && level != Format::Disable ? Format::Simple : level;
}

int ArmManager::GetDisbaleLodLevel() const {
  LUA_METHOD(GetDisbaleLodLevel);
  return farOfPlayers_;
}

void ArmManager::RushScale(LodChangeBehaviourEnum kind, const Ref<ActionReslut>& result) {
  LUA_METHOD(RushScale, kind, result);
  SetArmScale(result->Scale);
}

void ArmManager::SetArmScale(float scale) {
  LUA_METHOD(SetArmScale, scale);
  constexpr float visible = 0.01f;
  // Compares with the last scale that was taken, so small steps add up: from 1 a step to 1.006 is
  // passed over, but 1.012 after it is taken.
  if (std::abs(scale - soldierScale) <= visible) return;
  soldierScale = scale;
  hasNewScale_ = true;
  TrackManager::Instance()->ChangeGlobalScale(scale);
}

void ArmManager::SetToSimple(bool isSimple) {
  LUA_METHOD(SetToSimple, isSimple);
  this->isSimple = isSimple;
  // GetArmCurrForamtLevel depends on isSimple, so armies have to ask for their level again
  // although the band is the same.
  hasNewLevel_ = true;
  simpleModeFun_(isSimple);
}

float ArmManager::GetSoliderShowTime() const {
  LUA_METHOD(GetSoliderShowTime);
  return soldierShowTime_;
}
float ArmManager::GetSoliderHideTime() const {
  LUA_METHOD(GetSoliderHideTime);
  return soldierHideTime_;
}

engine::Color ArmManager::GetLodModelColor(bool isMyself) const {
  LUA_METHOD(GetLodModelColor, isMyself);
  return isMyself ? engine::Color{0, 1, 0.2f, 1} : engine::Color::white;
}

std::string ArmManager::_lodModelPath() const { LUA_GET(_lodModelPath, lodModelPath_); }
void ArmManager::_lodModelPath(const std::string& path) {
  LUA_SET(_lodModelPath, path);
  lodModelPath_ = path;
  ShowAnew();
}

float ArmManager::lodScale() const { LUA_GET(lodScale, lodScale_); }

void ArmManager::OnCameraLodChange(const Ref<IMessage>& msg) {
  LUA_METHOD(OnCameraLodChange, msg);
  hasNewView_ = true;
  ScaleFarModels(refCast<LodChangeMessage>(msg)->CurFovVal);
}
void ArmManager::ScaleFarModels(float progress) {
  LUA_METHOD(ScaleFarModels, progress);
  constexpr float growth = 4, way = 0.7f;
  float above = progress - BuildingManager::Instance()->replaceModelLOD;
  // Halfway up, with 0.35 above the building threshold, the scale is 4 * 0.5 + 0.7 = 2.7. At the
  // threshold it is 0.7, and at 0.7 above it 4.7.
  lodScale_ = growth * engine::inverseLerp(0, way, above) + smallestFarModel;
}
void ArmManager::OnCameraViewChange(const Ref<IMessage>& msg) {
  LUA_METHOD(OnCameraViewChange, msg);
  // Just a flag: many camera messages in one frame cost the armies one new look in LateUpdate.
  hasNewView_ = true;
}
void ArmManager::ResigionFog(engine::Rect rect, bool isOpen) {
  LUA_METHOD(ResigionFog, rect, isOpen);
  // Neither the place nor isOpen matters here; all armies look again.
  hasNewView_ = true;
}

bool ArmManager::IsArmInCamera(const engine::Rect& rect) const {
  LUA_METHOD(IsArmInCamera, rect);
  return CameraManager::Instance()->IsRectInViewRect(rect);
}

}  // namespace client
