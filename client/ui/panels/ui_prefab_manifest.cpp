#include "client/ui/panels/ui_prefab_manifest.h"

#include "client/core/logger.h"
#include "client/core/lua_event_manager.h"
#include "client/ui/panels/tweens/uitween_group_manager.h"
#include "client/ui/panels/tweens/utween.h"
#include "engine/base/record.h"

namespace client::UI::StaticBindComponent {

void UIPrefabManifest::PlayUITweenByGroup(int group, const Delegate<void()>& finishCb,
                                          bool forward) {
  LUA_METHOD(PlayUITweenByGroup, group, finishCb, forward);
  if (PanelId == 0) {
    Logger::LogError("panel id  == 0" + name());
    LuaEventManager::Instance()->SendEventToLua(LuaEventKey::TweenFinish,
                                                {std::to_string(PanelId), std::to_string(group)});
    return finishCb();
  }
  bool waits = static_cast<bool>(finishCb);
  for (const Ref<UTween>& tween :
       UITweenGroupManager::Instance()->FindTweensByGroupId(group + PanelId)) {
    if (!tween || !tween->TargetTrans()) continue;
    if (std::exchange(waits, false)) {
      Delegate<void()>& slot = forward ? tween->tweenerFinish : tween->rewindFinish;
      slot = {tween, [&slot, finishCb] {
                slot = none;  // whoever is told may play it again
                finishCb();
              }};
    }
    forward ? tween->Play() : tween->backPlay(false);
  }
}

void UIPrefabManifest::ImmediateFinishTweenByGroup(int group, bool forward) {
  LUA_METHOD(ImmediateFinishTweenByGroup, group, forward);
  for (const Ref<UTween>& tween :
       UITweenGroupManager::Instance()->FindTweensByGroupId(group + PanelId)) {
    if (tween && tween->TargetTrans()) tween->TryImmediateFinish(forward ? 1 : 0);
  }
}

REGISTER_TYPE(UIPrefabManifest);

}  // namespace client::UI::StaticBindComponent
