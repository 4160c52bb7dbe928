#pragma once
#include "engine/base/bytes.h"
#include "engine/base/record.h"

namespace engine {

class Bundle;

// Base of what is loaded by name and shared. Keep it as a Ref: that saves it from being cleared
// away. Once unloaded it reads as none, but its data stays until the last Ref goes, so a worker may
// take `const T& data = *ref` once and read on.
//
// Assets are files. One that ends in ".asset" is a JSON text that names its class, then the fields:
//   {"class": "ShaderVariants", "shaders": ["Game/Water"]}
// Every other file is a TextAsset with the file's bytes. References to other assets are their
// names.
class Asset : public Entity {
 public:
  size_t memorySize() const override;
  BOOST_DESCRIBE_CLASS(Asset, (Entity), (), (), ())

 protected:
  friend class Bundle;

  // Fills the asset from its JSON file: with the described fields, unless a kind of asset
  // has more to read.
  virtual void read(JsonDocument file);

  // The bundle in which references of the asset's file are looked up first.
  Weak<Bundle> home_;
  std::string source_;  // bundle and file of the asset, for the log
  size_t fileSize_ = 0;
};

// A file that is kept as it is, for whoever knows how to read it.
class TextAsset final : public Asset {
 public:
  explicit TextAsset(Bytes bytes = {}) : bytes_(std::move(bytes)) {}

  const Bytes& bytes() const { return bytes_; }
  std::string text() const { return toText(bytes_); }
  BOOST_DESCRIBE_CLASS(TextAsset, (Asset), (), (), ())

 private:
  Bytes bytes_;
};

// Base of stored data: a described and registered class with nothing but fields. The stored record
// is never written to; whoever wants to change it takes a copy.
class Record : public Asset {
 public:
  BOOST_DESCRIBE_CLASS(Record, (Asset), (), (), ())
};

template <std::derived_from<Record> T>
Ref<T> copy(const Ref<T>& record) {
  if (!record) return none;
  const Type& type = Type::mustFind(typeid(*record));
  Ref<Object> made = type.make();
  type.copy(*record, *made, [](const Ref<Object>& same) { return same; });
  return refCast<T>(made);
}

}  // namespace engine
