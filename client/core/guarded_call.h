#pragma once
#include <exception>

#include "engine/base/log.h"

namespace client {

// Calls one of many objects. A failure is logged under the name of the object's class, and the next
// one gets its turn.
template <class T, class Call>
void GuardedCall(T& one, Call&& call) {
  try {
    call(one);
  } catch (const std::exception& failure) {
    engine::Log::exception(engine::typeName(typeid(one)), failure);
  }
}

}  // namespace client
