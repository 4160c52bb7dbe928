/*
 * Runs a function over a list of transforms, split by the tree they stand in. Trees::sort groups
 * the entries and answers the number of trees; the job then calls run with a tree's number, and
 * run takes that tree's entries one after another.
 */
#include "engine/scene/transform_jobs.h"

#include <algorithm>

namespace engine {
namespace {

struct TreeEntry {
  int tree;  // the id of the tree's root
  int index;

  auto operator<=>(const TreeEntry&) const = default;
};

// The transforms of one list, sorted by the tree in which they stand.
struct Trees {
  // Sorted by tree, then by index, which keeps the order of the list within a tree.
  std::vector<TreeEntry> entries;
  std::vector<size_t> ends;

  int sort(const TransformList& list) {
    entries.reserve(list.size());
    for (int i = 0; i < list.size(); ++i) {
      if (list[i]) entries.push_back({list[i]->root()->id(), i});
    }
    std::ranges::sort(entries);
    // Notes the position after each tree's last entry: trees 5, 5, 8 give the ends 2 and 3.
    // Nothing is cleared first, so sort is meant for one call.
    for (size_t i = 1; i <= entries.size(); ++i) {
      if (i == entries.size() || entries[i].tree != entries[i - 1].tree) ends.push_back(i);
    }
    return static_cast<int>(ends.size());
  }
  std::span<const TreeEntry> operator[](int tree) const {
    size_t begin = tree > 0 ? ends[tree - 1] : 0;
    return std::span(entries).subspan(begin, ends[tree] - begin);
  }
};

}  // namespace

Job parallelTransforms(const TransformList& list,
                       std::function<void(int index, Transform& transform)> body,
                       const Job& after) {
  requireMainThread();
  // Shared by both functions of the job, so it lives as long as either of them.
  auto trees = std::make_shared<Trees>();
  auto run = [&list, trees, body = std::move(body)](int tree) {
    for (const TreeEntry& entry : (*trees)[tree]) body(entry.index, *list[entry.index]);
  };
  return detail::schedule({[&list, trees] { return trees->sort(list); }, run, list.size(), true},
                          after);
}

}  // namespace engine
