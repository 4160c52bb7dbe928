#pragma once
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/media/sounds.h"

// Notes what starts and stops, a line each. Made after the engine.
class HeardSounds {
 public:
  HeardSounds() {
    engine::Sounds::listen([lines = lines_](const engine::SoundEvent& event) {
      lines->push_back(engine::toText(event));
    });
  }
  // The sounds heard since the last call.
  std::vector<std::string> take() { return std::exchange(*lines_, {}); }

 private:
  // The sounds' end comes with that of the engine, after the test, and is heard, too.
  std::shared_ptr<std::vector<std::string>> lines_ = std::make_shared<std::vector<std::string>>();
};
