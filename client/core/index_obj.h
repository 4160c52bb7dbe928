#pragma once
#include <cstdint>

namespace client::com::VORN::FastGeneric {

// An element that carries its own slot number in a FastList; -1 while it is in none.
class IIndexObj {
 public:
  virtual ~IIndexObj() = default;
  virtual int16_t index() const = 0;
  virtual void index(int16_t slot) = 0;
};

}  // namespace client::com::VORN::FastGeneric
