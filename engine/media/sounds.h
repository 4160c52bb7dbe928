#pragma once
#include <string>

#include "engine/base/callback.h"
#include "engine/math/math.h"

namespace engine {

// Tells that a sound starts or stops. Both events carry the sound's number.
struct SoundEvent {
  int sound = 0;
  bool starts = false;
  std::string clip;
  std::string source;  // the name of the object that plays the sound
  std::string group;   // the path of the sound's mixer group, or ""
  Vec3 place;          // where the source is at this moment
};
BOOST_DESCRIBE_STRUCT(SoundEvent, (), (sound, starts, clip, source, group, place))

// Tells listeners which sounds would be heard. Nothing is really played.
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

// Writes an event as "+ horn from Tower at 1, 2, 3 (Master/War)", with a minus when
// the sound stops.
std::string toText(const SoundEvent& event);

}  // namespace engine
