/*
 * Builds small scenes with one animated role for the tests on baked models. A test derives from
 * the class, calls make() and reads shader values back from the renderers of the model. Both
 * materials are fields of the test, so all models made in one test share them.
 */
#pragma once
#include <gmock/gmock.h>

#include "client/presentation/baked/bake_role_controller.h"
#include "client/presentation/baked/sprite_baker_anim_controller.h"
#include "client/render/quality/game_quality.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {

// A client with models of baked animation: the role, below it what is drawn, and below that both shadows.
class BakedTest : public ClientTest {
 protected:
  struct Model {
    Ref<engine::SceneObject> root;
    Ref<engine::MeshRenderer> renderer, shadow, blob;
    Ref<SpriteBakerAnimController> player;
    Ref<BakeRoleController> role;

    template <class T = float>
    T value(const char* name) const {
      return valueOf<T>(renderer, name);
    }
  };

  // Reads what the renderer's own block holds. The renderer must exist: a model from make(false)
  // has neither a shadow nor a blob to ask.
  template <class T = float>
  static T valueOf(const Ref<engine::MeshRenderer>& renderer, const char* name) {
    engine::PropertyBlock block;
    renderer->getBlock(block);
    return block.get<T>(name);
  }

  Model make(bool withShadows = true) {
    Model model;
    model.root = engine::createObject("role");
    auto body = child(model.root, "body");
    model.renderer = body->add<engine::MeshRenderer>();
    model.renderer->setSharedMaterial(material);
    if (withShadows) {
      model.shadow = child(body, "Shadow")->add<engine::MeshRenderer>();
      model.shadow->setSharedMaterial(shadowMaterial);
      model.blob = child(body, "SimpleShadow")->add<engine::MeshRenderer>();
    }
    model.player = body->add<SpriteBakerAnimController>();
    // The end frame is inclusive: Run starts at 60 with 40 frames and ends at 99, just before
    // Attack at 100. The empty FollowAttack runs from 0 to -1.
    auto clip = [&](AnimType type, int start, int count, float speed) {
      model.player->AnimFrameInfo.push_back(
          New<AnimationFrameInfo>(type, start, start + count - 1, count, speed));
    };
    clip(AnimType::Idle, 0, 60, 1);
    clip(AnimType::Run, 60, 40, 1);
    clip(AnimType::Attack, 100, 45, 2);
    clip(AnimType::Death, 145, 30, 1);
    clip(AnimType::FollowAttack, 0, 0, 1);  // the model has no such clip
    // The role is added last, when the body, its shadows and the list of clips are already in
    // place.
    model.role = model.root->add<BakeRoleController>();
    return model;
  }
  static Ref<engine::SceneObject> child(const Ref<engine::SceneObject>& parent, const char* name) {
    auto object = engine::createObject(name);
    object->transform()->setParent(parent->transform(), false);
    return object;
  }

  Ref<engine::Material> material = named("Soldier"), shadowMaterial = named("Shadow");
  Ref<GameQuality> quality = GameQuality::Instance();

 private:
  static Ref<engine::Material> named(const char* name) {
    auto made = New<engine::Material>(New<engine::Shader>());
    made->setName(name);
    return made;
  }
};

}  // namespace client
