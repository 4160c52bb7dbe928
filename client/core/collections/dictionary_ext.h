#pragma once

namespace client {

class DictionaryExt {
 public:
  // Adds those entries of the source whose keys the target lacks, in the source's order.
  template <class Target, class Source>
  static void AddRange(Target& target, const Source& source) {
    for (const auto& [key, value] : source) {
      if (!target.contains(key)) target[key] = value;
    }
  }
};

}  // namespace client
