#pragma once
#include "engine/assets/bundle.h"

namespace engine {

// The resources that ship with the application: loose files in the folder "resources" of the
// package and of the application's data. A path fits in any case, with or without extension.
class Builtin {
 public:
  template <class T = Asset>
  static Ref<T> load(const std::string& path) {
    for (const Ref<Bundle>& folder : folders()) {
      if (Ref<T> asset = folder->load<T>(path)) return asset;
    }
    return none;
  }
  template <class T = Asset>
  static Ref<Operation<Ref<T>>> loadLater(const std::string& path) {
    auto loading = [path] { return load<T>(path); };
    for (const Ref<Bundle>& folder : folders()) {
      if (folder->has(path)) return folder->readThen(path, loading);
    }
    auto operation = New<Operation<Ref<T>>>();
    operation->finish(loading);
    return operation;
  }

  // The folders of built-in resources, opened when they aren't yet.
  static std::vector<Ref<Bundle>> folders();
};

}  // namespace engine
