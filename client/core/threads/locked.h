#pragma once
#include <mutex>
#include <utility>

namespace client {

// A value that several threads use: only one at a time can reach it.
//
//   auto land = land_.Use();   // waits for the others
//   land->Update();            // until `land` goes
template <class T>
class Locked {
 public:
  class User {
   public:
    T* operator->() const { return &value_; }
    T& operator*() const { return value_; }
    // Whether this user has the value. False when another thread uses it, which only `TryUse`
    // answers.
    explicit operator bool() const { return held_.owns_lock(); }

   private:
    friend Locked;
    User(T& value, std::unique_lock<std::mutex> held) : value_(value), held_(std::move(held)) {}

    T& value_;
    std::unique_lock<std::mutex> held_;
  };

  User Use() { return {value_, std::unique_lock(lock_)}; }
  User TryUse() { return {value_, std::unique_lock(lock_, std::try_to_lock)}; }

 private:
  std::mutex lock_;
  T value_;
};

}  // namespace client
