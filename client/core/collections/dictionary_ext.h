#pragma once

namespace client {

class DictionaryExt {
 public:
  // Adds the entries whose keys the target lacks, in the source's order.
  template <class Target, class Source>
  static void AddRange(Target& target, const Source& source) {
    for (const auto& [key, value] : source) {
      if (!target.contains(key)) target[key] = value;
    }
  }
};

}  // namespace client
