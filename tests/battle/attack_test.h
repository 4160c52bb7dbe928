#pragma once
#include "client/battle/armies/skill_config_manager.h"
#include "client/battle/soldiers/effects/p_effect.h"
#include "client/battle/soldiers/effects/p_effect_hub.h"
#include "tests/presentation/effect_test.h"

namespace client {

// A soldier of role 7 at 0, 1, 0 with an enemy army at 10, 1, 0, whose radius is 1. What he hits is noted in
// `hits` as the place. Hit effect 3 shows for a second, 4 has no time of its own.
class AttackTest : public EffectTest {
 protected:
  AttackTest() {
    LuaManager::Instance()->LoadString("GlobalConfig = {GetRoleResPath = function() end}");
    soldier->position({0, 1, 0});
    hub->InitSoldier(soldier, none, 1);
    hub->InitRoleId(7);
    aim({10, 1, 0});
    config->_roleEffectConfigDic.emplace();
    config->_roleEffectAttachConfigDic.emplace();
    for (int id : {3, 4}) {
      auto hit = New<AttachObj>();
      hit->id = id;
      hit->targetType = "0";
      hit->attachEffect = "fx/fire";
      hit->attachTime = id == 3 ? 1 : 0.01f;
      config->_roleEffectAttachConfigDic->insert({id, hit});
    }
  }

  void aim(engine::Vec3 place, bool isArm = true) { hub->OnEnmyChange(42, isArm, place, 0, 1); }

  static Ref<BulletItem> item(BulletType type, float maxTime = 10) {
    auto item = New<BulletItem>();
    item->bulletType = type;
    item->objPath = "fx/fire";
    item->speed = 10;
    item->maxTime = maxTime;
    item->attachId = "3";
    return item;
  }
  void set(AnimType type, const std::vector<Ref<BulletItem>>& items) {
    auto action = New<RoleAction>();
    action->bulletItem = items;
    (*config->_roleEffectConfigDic)[7][type] = action;
  }
  Ref<Parallal::PEffect> fire(const Ref<BulletItem>& item) {
    Ref<Parallal::PEffect> effect = effects->SpawnEffect(item->bulletType);
    hub->Attach(effect);
    effect->ResetData(item, 1, 0);
    return effect;
  }

  // Whether all slots of both stores are free: only then do so many fit without growing.
  bool isAllFree() {
    std::vector<Ref<HubDataPtr>> hubs;
    std::vector<Ref<Parallal::PEffect>> shots;
    int last = 0;
    for (int i = 0; i < 128; ++i) hubs.push_back(effects->SpawnHubDataPtr());
    for (int i = 0; i < 512; ++i) shots.push_back(effects->SpawnEffect(BulletType::showEffect));
    for (const auto& record : hubs) last = std::max(last, record->index() * 4);
    for (const auto& shot : shots) last = std::max<int>(last, shot->dataptr->index());
    for (const auto& record : hubs) effects->Retrieve(record);
    for (const auto& shot : shots) effects->Retrieve(shot);
    return last < 512;
  }

  Ref<SkillConfigManager> config = SkillConfigManager::Instance();
  Ref<TransAgent> soldier = New<TransAgent>();
  Ref<Parallal::PEffectHub> hub = effects->SpawnEffectHub();
};

}  // namespace client
