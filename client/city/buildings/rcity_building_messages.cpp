/*
 * Turns the messages that a city building receives into calls on the building and its models.
 * OnReceiveMsg offers each message first to React, which covers the building's own collider,
 * ruler, stencil, place and size, and then to ReactInViews, which passes on what concerns the look
 * of the models. No message has a case in both, and each ignores what it has no case for.
 * Arguments are read by position, inside the case that needs them.
 */
#include "client/city/buildings/rcity_building.h"
#include "engine/base/log.h"
#include "engine/scene/scene_object.h"

namespace client {

using engine::Vec2i;
using engine::Vec3;
using Msg = GameDefine::CityBuildingMsg;

// Some messages come from the rules: one that lacks a value fails alone.
void RCityBuilding::OnReceiveMsg(int message, const Args& ps) {
  LUA_METHOD(OnReceiveMsg, message, ps);
  // React and ReactInViews use building_ unchecked, so a building without data drops its messages
  // here.
  if (!building_) return;
  // One guard spans both calls, so a message that fails in React doesn't get to ReactInViews
  // either.
  engine::guarded("RCityBuilding", [&] {
    React(static_cast<Msg>(message), ps);
    ReactInViews(static_cast<Msg>(message), ps);
  });
}

void RCityBuilding::React(Msg message, const Args& ps) {
  LUA_METHOD(React, message, ps);
  switch (message) {
    case Msg::OVERLARP: return ColorRuler(ps.Get<bool>(0));
    case Msg::RECHANGEUID: return Target()->object()->setName(std::to_string(building_->uniqueId));
    case Msg::BOXCOLLIDERVISIBLE:
      if (rootCollider_) rootCollider_->setEnabled(ps.Get<bool>(0));
      return;
    case Msg::GRIDSTENCILVISIBLE: return SetGridStencilVisible(ps.Get<bool>(0));
    // The argument is the model id from before the change. The new one is read from building_, so
    // the data must be updated before this message is sent.
    case Msg::BUILDLEVELUP:
    case Msg::BUILDCONNECTCHANGE: return ChangeModel(ps.Get<int>(0));
    case Msg::BUILDCHANGEPOS: return PlacePos();
    case Msg::CHANGEBUILDINGSPACE: return UpdateBuildSize(ps.Get<Vec2i>(0));
    case Msg::MULTISETCOMMONRULER: return SetMultiCommonRuler(ps.Get<bool>(0), ps.Get<Vec2i>(1));
    case Msg::MULTIROTATECOMMONRULER:
      return SetRotateMultiCommonRuler(ps.Get<bool>(0), ps.Get<Vec2i>(1));
    case Msg::MULTISETROTATE: return SetMultiRotate();
    case Msg::ONCHANGEBUILDMODEL: return OnCityWorldChange(ps.Get<bool>(0));
    case Msg::PRELOADHDMAINBUILDING: return PreLoadHDBuilding();
    default: return;
  }
}

void RCityBuilding::ReactInViews(Msg message, const Args& ps) {
  LUA_METHOD(ReactInViews, message, ps);
  // These helpers read an argument only when a case calls them, so a message needs just the values
  // its branch uses: a hit message with false at 0 gets by without 1 and 2.
  auto flag = [&](size_t i) { return ps.Get<bool>(i); };
  auto whole = [&](size_t i) { return ps.Get<int>(i); };
  auto number = [&](size_t i) { return ps.Get<float>(i); };
  auto text = [&](size_t i) { return ps.Get<std::string>(i); };
  auto callback = [&](size_t i) { return ps.Get<Delegate<void()>>(i); };
  switch (message) {
    case Msg::CONTROLBUILDEFFECT:
      if (!flag(0)) return defaultHDBuilding->StopPlayEffect(text(1));
      return defaultHDBuilding->PlayBuildingEffect(text(1), ps.Get<Vec3>(2), ps.Get<Vec3>(3));
    case Msg::PLAYBUILDSKILL:
      // The callback hears only from the model that shows.
      return ForViews([&, shown = GetCurrBuild()](auto& view) {
        // GetCurrBuild is asked once, before the loop over the views. The other views get an empty
        // callback, so the sender isn't told twice about one skill.
        view.PlayBuildSkillAction(whole(0), shown.get() == &view ? callback(1) : none);
      });
    case Msg::BEGINBUILDUPDATE:
      return ForViews([&](auto& view) {
        view.ChangeBuildingUpAction(text(0), text(1), number(2), number(3), flag(4), flag(5));
      });
    case Msg::RESETBUILDINGUPDATE: return ForViews([](auto& view) { view.ResetBuildingUpState(); });
    case Msg::BEGINBUILDUPDATECOLOR:
      return ForViews([&](auto& view) { view.BeginBuildUpColor(ps.Get<engine::Color>(0)); });
    case Msg::RESETBUILDINGUPDATECOLOR:
      return ForViews([](auto& view) { view.ResetBuildUpColor(); });
    case Msg::SETBUILDSTAGINGSTATE:  // the building has one scaffold, whichever of its models shows
      return defaultHDBuilding->SetBuildStaging(flag(0), text(1), number(2), flag(3), whole(4));
    case Msg::CONTROLBUILDLIGHT:
      return ForViews([&](auto& view) { view.ControlBuildingLight(flag(0), number(1)); });
    case Msg::BUILDCASTSHADOW:
      return ForViews([&](auto& view) { view.HideBuildingShadow(flag(0)); });
    case Msg::CHANGEBUILDINGSCALE: return ForViews([&](auto& view) { view.SetScale(number(0)); });
    case Msg::CHANGEBUILDINGRORATE: return ForViews([&](auto& view) { view.SetRotate(number(0)); });
    case Msg::ONBUILDINGHIT:
      return ForViews([&](auto& view) {
        flag(0) ? view.OnHitEffect(number(1), flag(2)) : view.ResetFromHit(false);
      });
    case Msg::GUIDEPLAYBUILDINGSKILL:
      // A request for the world model falls back to the HD one while there is no world model.
      return (flag(0) && HasWorldModel() ? worldLodBuilding : defaultHDBuilding)
          ->GuidePlayBuildingSkillAction(whole(1), callback(2));
    case Msg::VISIABLETRANS:
      return ForViews([&](auto& view) { view.SetTransVisiable(text(0), flag(1)); });
    case Msg::SETSHADERVALUE:
      return ForViews([&](auto& view) { view.SetShaderValue(text(0), whole(1)); });
    case Msg::CHANGERENDERQUEUE:
      return ForViews([&](auto& view) { view.ChangeRenderQueue(flag(0)); });
    default: return;
  }
}

// Brings the pool and the views in line with the model id that building_ has by now; before is the
// id it had.
void RCityBuilding::ChangeModel(int before) {
  LUA_METHOD(ChangeModel, before);
  Ref<BuildingManager> models = BuildingManager::Instance();
  std::string last = models->GetModelPath(before, true);
  std::string next = models->GetModelPath(building_->modelId, true);
  // Two model ids can lead to the same path, and then the building stays in its pool.
  if (last != next) models->MoveRCityBuildingPool(last, Ref(this), next);
  int model = building_->modelId;
  // Two passes: each view knows the new model id before the first of them puts its present skin on
  // again.
  ForViews([&](RBuildingView& view) { view.OnModelIdChanged(model); });
  ForViews([](RBuildingView& view) { view.ChangeModelSkin(view.buildSkin); });
  if (Ref<FightBulding> fight = buildFight_) fight->ChangeMainBuilding();
}

}  // namespace client
