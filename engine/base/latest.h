#pragma once
#include <deque>
#include <iterator>
#include <utility>
#include <vector>

namespace engine {

// Keeps the latest thousand items that were recorded for somebody who may never ask.
template <class T>
class Latest {
 public:
  const T& add(T item) {
    if (items_.size() == 1000) items_.pop_front();
    return items_.emplace_back(std::move(item));
  }
  std::vector<T> take() {
    std::deque<T> items = std::exchange(items_, {});
    return {std::move_iterator(items.begin()), std::move_iterator(items.end())};
  }

 private:
  std::deque<T> items_;
};

}  // namespace engine
