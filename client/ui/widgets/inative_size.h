#pragma once

namespace client::Vorn::UI {

// For mesh effects beside an image that want to know the natural size of its picture.
class INativeSize {
 public:
  virtual ~INativeSize() = default;
  virtual void SetNativeSize(float width, float height) = 0;
};

}  // namespace client::Vorn::UI
