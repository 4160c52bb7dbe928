#pragma once
#include <string>
#include <vector>

#include "engine/base/object.h"
#include "engine/math/math.h"

namespace engine {

// Steps of drawing, written down to be carried out later. What was carried out stays readable as texts.
class CommandBuffer : public Object {
 public:
  explicit CommandBuffer(std::string name) : name_(std::move(name)) {}

  const std::string& name() const { return name_; }
  void clearTarget(bool depth, bool colors, const Color& color);
  void clear() { steps_.clear(); }

  const std::vector<std::string>& steps() const { return steps_; }
  BOOST_DESCRIBE_CLASS(CommandBuffer, (Object), (), (), ())

 private:
  std::string name_;
  std::vector<std::string> steps_;
};

}  // namespace engine
