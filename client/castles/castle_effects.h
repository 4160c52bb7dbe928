#pragma once
#include <optional>

#include "client/core/collections/ordered_map.h"
#include "client/presentation/timelines/particle_skill_action_mgr.h"
#include "client/scene/worn.h"

namespace client {

class RCastle;

// The effects that a castle wears, by their paths: fire, a shield, or whatever it performs. Each
// begins once it is seen.
class CastleEffects {
 public:
  struct Manner {
    float scale = 1;
    engine::Vec3 position;
    engine::Quat rotation = engine::Quat::identity;
    std::optional<ParticleSkillType> skill;  // action that the effect performs
  };

  void Play(const std::string& path, const Manner& manner);  // plays the effect from its beginning
  void Stop(const std::string& path);
  // Effects that perform no action need a city or a model to burn on. The castle shows anew when an
  // effect has come.
  void Show(bool hasBody, const Ref<engine::Transform>& below, RCastle& castle);
  void Clear() { all_.clear(); }

 private:
  struct Effect : Object {
    Worn model;
    Manner manner;
    bool isOn = false, begins = false;
  };
  static void Begin(const Effect& effect);

  OrderedMap<std::string, Ref<Effect>> all_;
};

}  // namespace client
