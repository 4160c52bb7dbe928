#include "engine/graphics/command_buffer.h"

#include "engine/base/record.h"

namespace engine {

void CommandBuffer::clearTarget(bool depth, bool colors, const Color& color) {
  std::string what = depth && colors ? "depth and colour" : depth ? "depth" : "colour";
  steps_.push_back("clear " + what + (colors ? " to " + toJson(color) : ""));
}

}  // namespace engine
