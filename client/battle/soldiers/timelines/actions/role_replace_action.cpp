/*
 * Finds the renderers that an action may change and notes on EnterAction how each is drawn.
 * Actions that change the same renderer share one OwnLook, which lives until the last of them lets
 * go.
 */
#include "client/battle/soldiers/timelines/actions/role_replace_action.h"

#include <unordered_map>

namespace client {

using engine::Renderer;

namespace {

// While another part of the model changes it, it is what that one found.
std::shared_ptr<const OwnLook> LookOf(const Renderer& renderer) {
  // Never deleted, so a look that is released at program exit can still erase its entry.
  static auto& looks = *new std::unordered_map<int, std::weak_ptr<const OwnLook>>;  // by renderer
  const int id = renderer.id();
  // An action that enters while another has replaced the material gets the first one's note, not
  // the replacement. An entry goes with its last owner, so lock() finds it alive.
  if (auto known = looks.find(id); known != looks.end()) return known->second.lock();
  Ref<engine::Material> material = renderer.sharedMaterial();
  auto forget = [id](const OwnLook* last) {
    looks.erase(id);
    delete last;
  };
  std::shared_ptr<const OwnLook> look(new OwnLook{material, material ? material->shader() : none},
                                      forget);
  looks[id] = look;
  return look;
}

}  // namespace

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
  if (parts_.empty()) FindParts();  // forgotten, or hidden until now
  for (Part& part : parts_) {
    Ref<Renderer> renderer = part.renderer;
    part.own = renderer ? LookOf(*renderer) : nullptr;
  }
}

}  // namespace client
