#pragma once
#include <string>
#include <vector>

#include "client/core/object.h"

namespace client {

// What was asked of a model before it had come.
class LoadWishes {
 public:
  // A later wish for the same takes its place.
  void Add(const std::string& what, const Delegate<void()>& act);
  void Forget(const std::string& what);
  void Clear() { wishes_.clear(); }
  bool empty() const { return wishes_.empty(); }
  Delegate<void()> Next();  // which is none any more

 private:
  struct Wish {
    std::string what;
    Delegate<void()> act;
  };
  std::vector<Wish> wishes_;
};

}  // namespace client
