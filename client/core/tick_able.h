#pragma once

namespace client {

// Something that its owner moves on every frame.
class ITickAble {
 public:
  virtual ~ITickAble() = default;
  virtual void Tick(float deltaTime) = 0;
};

}  // namespace client
