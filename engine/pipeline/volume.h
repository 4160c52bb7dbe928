#pragma once
#include <vector>

#include "engine/assets/asset.h"
#include "engine/scene/component.h"

namespace engine {

// A value of a volume, which counts only where it is switched on.
template <class T>
struct Override {
  T value{};
  bool on = false;

  void set(const T& other) {
    value = other;
    on = true;
  }
  BOOST_DESCRIBE_CLASS(Override, (), (value, on), (), ())
};

// Base of a group of values that a volume can set (grading_settings.h).
class VolumeSettings : public Object {
 public:
  BOOST_DESCRIBE_CLASS(VolumeSettings, (Object), (), (), ())
};

// Writes those values of a group that are on over the same values of another.
template <std::derived_from<VolumeSettings> T>
void apply(const T& from, T& to) {
  boost::mp11::mp_for_each<Fields<T>>([&](auto field) {
    if ((from.*field.pointer).on) to.*field.pointer = from.*field.pointer;
  });
}

// The settings of a volume, stored as:
//   {"class": "VolumeProfile", "settings": [
//      {"class": "Bloom", "intensity": {"value": 2, "on": true}}]}
class VolumeProfile final : public Asset {
 public:
  // The profile's group of values of this class, or none.
  template <class T>
  Ref<T> get() const {
    for (const Ref<VolumeSettings>& group : settings) {
      if (Ref<T> fits = refCast<T>(group)) return fits;
    }
    return none;
  }

  std::vector<Ref<VolumeSettings>> settings;
  BOOST_DESCRIBE_CLASS(VolumeProfile, (Asset), (settings), (), ())
};

// Changes how the picture is graded, as long as it runs.
class Volume final : public Component {
 public:
  Ref<VolumeProfile> profile;
  float priority = 0;  // among several volumes, the higher priority wins
  BOOST_DESCRIBE_CLASS(Volume, (Component), (profile, priority), (), ())

  // The group of values that comes of all running volumes: the defaults where none sets a value.
  template <class T>
  static Ref<T> blended() {
    auto result = New<T>();
    for (const Ref<Volume>& volume : byPriority()) {
      if (!volume->profile) continue;
      if (Ref<T> group = volume->profile->template get<T>()) apply(*group, *result);
    }
    return result;
  }

 protected:
  void onEnable() override;
  void onDisable() override;

 private:
  static std::vector<Ref<Volume>> byPriority();
};

}  // namespace engine
