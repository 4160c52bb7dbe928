#pragma once

namespace client::Vorn::UI {

// Mesh effects beside an image that want to know how large it is by nature.
class INativeSize {
 public:
  virtual ~INativeSize() = default;
  virtual void SetNativeSize(float width, float height) = 0;
};

}  // namespace client::Vorn::UI
