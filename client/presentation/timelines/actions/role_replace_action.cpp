#include "client/presentation/timelines/actions/role_replace_action.h"

#include <unordered_map>

namespace client {

using engine::Material;
using engine::Renderer;
using engine::Shader;

namespace {

// The look of a renderer. All actions that change the renderer at a time share it, so
// it is as the first of them has found it.
std::shared_ptr<RendererLook> LookOf(const Renderer& renderer) {
  // The looks by the ids of their renderers.
  static auto& looks = *new std::unordered_map<int, std::weak_ptr<RendererLook>>;
  const int id = renderer.id();
  if (auto known = looks.find(id); known != looks.end()) return known->second.lock();
  auto forget = [id](const RendererLook* last) {
    looks.erase(id);
    delete last;
  };
  std::shared_ptr<RendererLook> look(new RendererLook(renderer), forget);
  looks[id] = look;
  return look;
}

}  // namespace

RendererLook::RendererLook(const Renderer& renderer) {
  Ref<Material> material = renderer.sharedMaterial();
  layers_.push_back({nullptr, material, material ? material->shader() : none});
}

void RendererLook::Lay(const Object* action, const Ref<Material>& material) {
  Lift(action);
  layers_.push_back({action, material, material->shader()});
  isExchanged = true;
}
// Lays another shader over the look. It draws whatever material is below.
void RendererLook::Lay(const Object* action, const Ref<Shader>& shader) {
  Lift(action);
  layers_.push_back({action, none, shader});
}
void RendererLook::Lift(const Object* action) {
  std::erase_if(layers_, [action](const Layer& layer) { return layer.action == action; });
}

void RendererLook::Keep(const Object* action) {
  for (Layer& layer : layers_) {
    if (layer.action == action) layer.action = nullptr;
  }
}

void RendererLook::Show(Renderer& renderer) const {
  auto material = std::ranges::find_if(layers_.rbegin(), layers_.rend(),
                                       [](const Layer& layer) { return bool(layer.material); });
  if (isExchanged && material != layers_.rend()) renderer.setSharedMaterial(material->material);
  Ref<Material> present = renderer.sharedMaterial();
  const Ref<Shader>& shader = layers_.back().shader;
  if (present && shader && present->shader() != shader) renderer.material()->setShader(shader);
}

RoleReplaceAction::RoleReplaceAction(const Ref<engine::Component>& owner,
                                     const Ref<skillActionData>& data, float duration)
    : RoleBaseSkillAction(owner, data, duration) {
  LUA_CONSTRUCTOR(RoleReplaceAction, owner, data, duration);
  FindParts();
}

void RoleReplaceAction::FindParts() {
  LUA_METHOD(FindParts);
  for (const Ref<Renderer>& renderer : Renderers<Renderer>()) parts_.push_back({renderer, nullptr});
}

void RoleReplaceAction::DestoryRes() {
  LUA_METHOD(DestoryRes);
  parts_.clear();
  RoleBaseSkillAction::DestoryRes();
}

void RoleReplaceAction::EnterAction() {
  LUA_METHOD(EnterAction);
  if (parts_.empty()) FindParts();  // the renderers were forgotten, or hidden until now
  for (Part& part : parts_) {
    Ref<Renderer> renderer = part.renderer;
    part.look = renderer ? LookOf(*renderer) : nullptr;
  }
}

// Takes this action's change back. What other actions have laid over it, or below, stays.
void RoleReplaceAction::GiveBack() {
  LUA_METHOD(GiveBack);
  for (Part& part : parts_) {
    auto look = std::exchange(part.look, nullptr);
    if (!look) continue;
    if (actionData->bSaveChange) {
      look->Keep(this);
      continue;
    }
    look->Lift(this);
    if (part.renderer) look->Show(*part.renderer.lock());
  }
}

}  // namespace client
