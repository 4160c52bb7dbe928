#pragma once
#include <string>

#include "engine/base/callback.h"
#include "engine/math/math.h"

namespace engine {

// A sound starts or stops. Both carry its number.
struct SoundEvent {
  int sound = 0;
  bool starts = false;
  std::string clip;
  std::string source;  // the name of its object
  std::string group;   // the path in its mixer, or ""
  Vec3 place;          // of the source, at this moment
};
BOOST_DESCRIBE_STRUCT(SoundEvent, (), (sound, starts, clip, source, group, place))

// What would be heard. Nothing is played; who wants to know listens here.
class Sounds {
 public:
  using Listener = Callback<void(const SoundEvent&)>;
  static void listen(const Listener& listener);
  static void unlisten(const Listener& listener);
  BOOST_DESCRIBE_CLASS(Sounds, (), (), (), ())

 private:
  friend class AudioSource;
  static bool anyoneListens();
  static void tell(const SoundEvent& event);
};

// "+ horn from Tower at 1, 2, 3 (Master/War)"; a minus when it stops.
std::string toText(const SoundEvent& event);

}  // namespace engine
