#include "engine/ui/text.h"

#include "engine/frame/loop.h"

namespace engine {
namespace {

Ref<TextSettings>& installed() {
  static auto& settings = Loop::untilEnd<Ref<TextSettings>>();
  return settings;
}

}  // namespace

Ref<TextSettings> TextSettings::current() { return installed(); }

void TextSettings::install(const Ref<TextSettings>& settings) { installed() = settings; }

REGISTER_TYPE(TextSettings);
REGISTER_TYPE(TextView);
REGISTER_TYPE(WorldText);

}  // namespace engine
