#pragma once
#include <functional>
#include <string>

#include "client/core/object.h"
#include "engine/base/entity.h"

namespace client {

namespace Vorn::Res {
class AssetReference;
}

// An asset that its owner needs: a model, a material, a clip. It is given back when the next one is asked
// for, and with its owner.
//
//   HeldAsset model_;                                     // in the class
//   model_.Load(path, this, &Tower::OnModel);             // where it is wanted
//   bool Tower::OnModel(const Ref<engine::Template>& model);
//
// The method hears what came, or none, and answers whether the owner uses it; else it is given back. Where it has
// to be downloaded first, it hears of none and again after that. It may come before Load returns, and may ask for
// the next one.
class HeldAsset {
 public:
  HeldAsset() = default;
  HeldAsset(HeldAsset&&) = default;
  HeldAsset& operator=(HeldAsset other) noexcept;
  ~HeldAsset() { Release(); }

  // Of all that arrives this way a few are told in each frame.
  template <class Owner, class Arrived>
  void Load(const std::string& path, Owner* owner, Arrived arrived) {
    Start(path, {owner, Typed(owner, arrived)}, true);
  }
  // Told as soon as it is there.
  template <class Owner, class Arrived>
  void LoadUnpaced(const std::string& path, Owner* owner, Arrived arrived) {
    Start(path, {owner, Typed(owner, arrived)}, false);
  }
  // Waits for it. None, and nothing is held, when it is missing or of another kind.
  template <class T>
  Ref<T> LoadNow(const std::string& path) {
    auto asset = refCast<T>(LoadAtOnce(path));
    if (!asset) Release();
    return asset;
  }

  // From here on nobody is told: the next life of a pooled owner hears nothing of this one.
  void Release();

  // It is loading or in use.
  explicit operator bool() const;
  // And still stands: an update of the content takes the assets from everybody.
  bool IsActive() const;
  // For rules that ask for it; none while nothing is held.
  Ref<Vorn::Res::AssetReference> Reference() const;

 private:
  friend class ShownAsset;
  using Told = Delegate<bool(Ref<engine::Entity>)>;
  class Hold;

  // Becomes a reference of the kind that the owner takes.
  struct Any {
    template <class T>
    operator Ref<T>() const {
      return refCast<T>(asset);
    }
    const Ref<engine::Entity>& asset;
  };
  template <class Owner, class Arrived>
  static auto Typed(Owner* owner, Arrived arrived) {
    return [owner, arrived](const Ref<engine::Entity>& asset) -> bool {
      if constexpr (std::is_member_function_pointer_v<Arrived>) {
        return (owner->*arrived)(Any{asset});
      } else {
        return arrived(Any{asset});
      }
    };
  }
  void Start(const std::string& path, const Told& told, bool isPaced);
  Ref<engine::Entity> LoadAtOnce(const std::string& path);

  Ref<Hold> hold_;
};

}  // namespace client
