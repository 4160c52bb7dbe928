#pragma once
#include <algorithm>
#include <span>
#include <vector>

#include "engine/base/jobs.h"

namespace engine {

// Values side by side for jobs to work on. Whoever resizes or frees them waits for the jobs that are
// scheduled; bodies of jobs may keep a reference.
template <class T>
class NativeArray {
 public:
  NativeArray() = default;
  // All zero.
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

  // Blocks from and to an index. Throws when they don't fit.
  void write(int index, std::span<const T> block) { std::ranges::copy(block, part(index, block)); }
  void read(int index, std::span<T> block) const {
    auto from = const_cast<NativeArray*>(this)->part(index, block);
    std::copy_n(from, block.size(), block.begin());
  }
  operator std::span<const T>() const { return values_; }

 protected:
  auto part(int index, std::span<const T> block) {
    if (index < 0 || index + block.size() > values_.size()) throw Error("The block doesn't fit");
    return values_.begin() + index;
  }

  std::vector<T> values_;
};

// The same with a changing length.
template <class T>
class NativeList : public NativeArray<T> {
 public:
  void add(const T& value) { changed().push_back(value); }
  void add(std::span<const T> block) {
    changed().insert(changed().end(), block.begin(), block.end());
  }
  // The last one moves into the gap.
  void remove(int index) {
    std::vector<T>& values = changed();
    std::swap(values.at(index), values.back());
    values.pop_back();
  }
  void resize(int size) { changed().resize(size); }

 private:
  std::vector<T>& changed() {
    Job::finishAll();
    return this->values_;
  }
};

}  // namespace engine
