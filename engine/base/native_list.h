#pragma once
#include <algorithm>
#include <span>
#include <vector>

#include "engine/base/jobs.h"

namespace engine {

// An array for jobs to work on. Who resizes or frees it waits for the jobs that are scheduled, so
// bodies of jobs may keep a reference to it.
template <class T>
class NativeArray {
 public:
  NativeArray() = default;
  // A new array holds zeros only.
  explicit NativeArray(int size) : values_(size) {}
  NativeArray(NativeArray&& other) noexcept { *this = std::move(other); }
  NativeArray& operator=(NativeArray&& other) noexcept {
    Job::finishAll();
    values_ = std::exchange(other.values_, {});
    return *this;
  }
  ~NativeArray() {
    if (!values_.empty()) Job::finishAll();
  }

  int size() const { return static_cast<int>(values_.size()); }
  T& operator[](int index) { return values_[index]; }
  const T& operator[](int index) const { return values_[index]; }
  auto begin() { return values_.begin(); }
  auto end() { return values_.end(); }
  auto begin() const { return values_.begin(); }
  auto end() const { return values_.end(); }

  // Copies a block of values into the array, or out of it, from an index on. Throws when the
  // block doesn't fit.
  void write(int index, std::span<const T> block) {
    std::ranges::copy(block, part(index, block.size()).begin());
  }
  void read(int index, std::span<T> block) const {
    std::ranges::copy(part(index, block.size()), block.begin());
  }
  std::span<T> part(int index, size_t count) {
    bool fits = index >= 0 && index <= size() && count <= values_.size() - index;
    if (!fits) throw Error("The block doesn't fit");
    return std::span(values_).subspan(index, count);
  }
  std::span<const T> part(int index, size_t count) const {
    return const_cast<NativeArray*>(this)->part(index, count);
  }

 protected:
  std::vector<T> values_;
};

// An array for jobs to work on whose length may change.
template <class T>
class NativeList : public NativeArray<T> {
 public:
  void add(const T& value) { changed().push_back(value); }
  void add(std::span<const T> block) {
    changed().insert(changed().end(), block.begin(), block.end());
  }
  // Removes values. The last values of the list move into the gap, in their order.
  void remove(int index, int count = 1) {
    this->part(index, count);
    std::vector<T>& values = changed();
    auto gap = values.begin() + index;
    auto moved = std::max(values.end() - count, gap + count);
    std::move(moved, values.end(), gap);
    values.resize(values.size() - count);
  }
  void resize(int size) { changed().resize(size); }

 private:
  std::vector<T>& changed() {
    Job::finishAll();
    return this->values_;
  }
};

}  // namespace engine
