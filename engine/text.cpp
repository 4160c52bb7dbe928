/*
 * Keeps the text settings that the game installs, until the engine ends.
 */
#include "engine/text.h"

#include "engine/loop.h"

namespace engine {
namespace {

Ref<TextSettings>& installed() {
  static auto* one = [] {
    auto* slot = new Ref<TextSettings>;
    // Empties the slot but keeps it allocated, so settings can be installed again afterwards.
    Loop::atEnd([slot] { *slot = none; });
    return slot;
  }();
  return *one;
}

}  // namespace

Ref<TextSettings> TextSettings::current() { return installed(); }

void TextSettings::install(const Ref<TextSettings>& settings) { installed() = settings; }

REGISTER_TYPE(TextSettings);
REGISTER_TYPE(TextView);

}  // namespace engine
