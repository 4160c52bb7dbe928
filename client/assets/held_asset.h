#pragma once
#include <functional>
#include <string>

#include "client/core/object.h"
#include "engine/base/entity.h"

namespace client {

namespace Vorn::Res {
class AssetReference;
}

// Logs once that an asset can't be used, since one of another kind was expected.
void TellOtherKind(const engine::Entity& asset, const std::type_info& wanted);

// An asset that its owner needs, such as a model, a material or a clip. It is given back when the
// owner asks for the next one, or dies.
//
//   HeldAsset model_;                                     // in the class
//   model_.Load(path, this, &Tower::OnModel);             // where it is wanted
//   bool Tower::OnModel(const Ref<engine::Template>& model);
//
// The owner's method hears which asset came, or none, and answers whether the owner uses it; else
// it is given back. When the asset has to be downloaded first, the method hears of none and again
// after that. It may be called before Load returns, and may ask for the next asset.
class HeldAsset {
 public:
  HeldAsset() = default;
  HeldAsset(HeldAsset&&) = default;
  HeldAsset& operator=(HeldAsset other) noexcept;
  ~HeldAsset() { Release(); }

  // Loads an asset in the background. Of all assets that arrive this way only a few are told in
  // each frame.
  template <class Owner, class Arrived>
  void Load(const std::string& path, Owner* owner, Arrived arrived) {
    Start(path, {owner, Typed(owner, arrived)}, true);
  }
  // Loads an asset in the background and tells the owner in the frame in which it arrives.
  template <class Owner, class Arrived>
  void LoadUnpaced(const std::string& path, Owner* owner, Arrived arrived) {
    Start(path, {owner, Typed(owner, arrived)}, false);
  }
  // Loads an asset and waits for it. Answers none, and holds nothing, when it is missing or of
  // another kind.
  template <class T>
  Ref<T> LoadNow(const std::string& path) {
    Ref<engine::Entity> loaded = LoadAtOnce(path);
    auto asset = refCast<T>(loaded);
    if (loaded && !asset) TellOtherKind(*loaded, typeid(T));
    if (!asset) Release();
    return asset;
  }

  // Gives the asset back. From here on nobody is told: the next life of a pooled owner hears
  // nothing of this one.
  void Release();

  // True while an asset is loading or in use.
  explicit operator bool() const;
  // True while the held asset can still be used: an update of the content takes the assets from
  // everybody.
  bool IsActive() const;
  // The reference behind the held asset, for rules that ask for it; none while nothing is held.
  Ref<Vorn::Res::AssetReference> Reference() const;

 private:
  friend class ShownAsset;
  using Told = Delegate<bool(Ref<engine::Entity>)>;
  class Hold;

  // Lets an owner's method take the asset as a reference of any kind: none when the asset is of
  // another one.
  struct Any {
    template <class T>
    operator Ref<T>() const {
      auto fits = refCast<T>(asset);
      if (asset && !fits) TellOtherKind(*asset, typeid(T));
      return fits;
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
