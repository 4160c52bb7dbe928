#pragma once
#include <memory>

#include "client/presentation/timelines/actions/role_base_skill_action.h"
#include "engine/graphics/renderer.h"

namespace client {

// How a renderer is drawn when no timeline changes it, and the changes that present
// timelines have laid over that.
struct RendererLook {
  explicit RendererLook(const engine::Renderer& renderer);

  void Lay(const Object* action, const Ref<engine::Material>& material);
  void Lay(const Object* action, const Ref<engine::Shader>& shader);
  void Lift(const Object* action);
  // Makes an action's change part of how the renderer is drawn without a timeline.
  void Keep(const Object* action);
  void Show(engine::Renderer& renderer) const;

  bool isExchanged = false;  // the renderer may have another material than its own

 private:
  struct Layer {
    const Object* action;
    Ref<engine::Material> material;
    Ref<engine::Shader> shader;
  };
  std::vector<Layer> layers_;  // the first layer is the renderer's own look
};

// Base of actions that exchange how the model, or one of its nodes, is drawn. Before
// each play, when the last timeline has taken its own changes back, an action notes the
// renderers' looks, and keeps them until it has taken its own changes back.
class RoleReplaceAction : public RoleBaseSkillAction {
 public:
  RoleReplaceAction(const Ref<engine::Component>& owner, const Ref<skillActionData>& data,
                    float duration);

  void DestoryRes() override;
  void EnterAction() override;
  BOOST_DESCRIBE_CLASS(RoleReplaceAction, (RoleBaseSkillAction), (), (), ())

 protected:
  struct Part {
    Weak<engine::Renderer> renderer;
    std::shared_ptr<RendererLook> look;  // shared by all actions that change it at a time
  };
  template <class Change>
  void Replace(const Ref<Change>& change) {
    for (const Part& part : parts_) {
      if (!part.renderer || !part.look) continue;
      part.look->Lay(this, change);
      part.look->Show(*part.renderer.lock());
    }
  }
  void GiveBack();

  std::vector<Part> parts_;

 private:
  void FindParts();
};

// Exchanges looks with an asset of this type.
template <class T>
class RoleReplaceWithAction : public RoleReplaceAction {
 public:
  using RoleReplaceAction::RoleReplaceAction;

  void OnResPrepare(const Ref<engine::Entity>& asset) override {
    LUA_METHOD(OnResPrepare, asset);
    replacement_ = Usable<T>(asset);
  }
  void DestoryRes() override {
    LUA_METHOD(DestoryRes);
    replacement_ = none;
    RoleReplaceAction::DestoryRes();
  }
  void PlayActionImmediate(bool bCross) override {
    LUA_METHOD(PlayActionImmediate, bCross);
    if (replacement_) Replace(replacement_);
  }
  void StopPlayAction() override {
    LUA_METHOD(StopPlayAction);
    GiveBack();
  }
  BOOST_DESCRIBE_CLASS(RoleReplaceWithAction, (RoleReplaceAction), (), (), ())

 private:
  Ref<T> replacement_;
};

}  // namespace client
