#include "client/ui/panels/ui_helper.h"

#include <deque>

#include "client/core/lua_event_manager.h"
#include "client/render/quality/dynamic_resolution.h"
#include "client/scene/camera_manager.h"
#include "client/scene/uinput.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/scene/scene_object.h"

namespace client {
namespace {

bool IsCalled(const engine::Transform& place, std::string_view name) {
  constexpr std::string_view mark = "(Clone)";
  std::string plain = place.name();
  for (size_t at; (at = plain.find(mark)) != std::string::npos;) plain.erase(at, mark.size());
  return plain == name;
}

}  // namespace

Ref<engine::Transform> UIHelper::FindChild(const std::string& childName,
                                           const Ref<engine::Transform>& root) {
  LUA_STATIC(UIHelper, FindChild, childName, root);
  if (!root || IsCalled(*root, childName)) return root;
  std::deque<Ref<engine::Transform>> waiting{root};
  for (; !waiting.empty(); waiting.pop_front()) {
    for (int i = 0; i < waiting.front()->childCount(); ++i) {
      Ref<engine::Transform> child = waiting.front()->child(i);
      if (IsCalled(*child, childName)) return child;
      if (child->childCount() > 0) waiting.push_back(child);
    }
  }
  return none;
}

void UIHelper::ChangeCameraRenderType(const Ref<engine::Camera>& camera, bool overLay) {
  LUA_STATIC(UIHelper, ChangeCameraRenderType, camera, overLay);
  using engine::CameraSettings;
  if (!camera || !engine::PipelineAsset::current()) return;
  Ref<CameraManager> cameras = CameraManager::Instance();
  if (Ref<CameraSettings> settings = camera->object()->get<CameraSettings>()) {
    bool isOnTop = overLay && !cameras->NonBaseCamera();
    settings->kind = isOnTop ? CameraSettings::Kind::Overlay : CameraSettings::Kind::Base;
    settings->skipFinalPass = !isOnTop;
    if (isOnTop) Vorn::Quality::DynamicResolution::Instance()->ApplyGlobalResolutionScale();
  }
  cameras->FallbackBaseCamera();
}

void UIHelper::SetMultiTouchEnabled(bool enabled) {
  LUA_STATIC(UIHelper, SetMultiTouchEnabled, enabled);
  LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::SetMultiTouchEvent);
  UInput::Instance()->multiTouchEnabled(enabled);
}

void UIHelper::SetLayer(int layer, const Ref<engine::SceneObject>& root) {
  LUA_STATIC(UIHelper, SetLayer, layer, root);
  if (!root) return;
  root->setLayer(layer);
  for (const Ref<engine::SceneObject>& child : root->children()) SetLayer(layer, child);
}

}  // namespace client
