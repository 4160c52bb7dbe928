#pragma once
#include "client/core/object.h"

namespace client::com::VORN::FastGeneric {

// An element that carries its own slot number in a FastList, or -1 while it is in none.
class IIndexObj {
 public:
  virtual ~IIndexObj() = default;
  virtual int16_t index() const = 0;
  virtual void index(int16_t slot) = 0;
};

// A plain element of a FastList.
class IndexObj : public Object, public IIndexObj {
 public:
  int16_t index() const override;
  void index(int16_t slot) override;

  int16_t _index = -1;
  BOOST_DESCRIBE_CLASS(IndexObj, (Object, IIndexObj), (_index), (), ())
};

// An element that counts its users. The count is for the users alone: nothing happens at any value.
class RefObj : public IndexObj {
 public:
  void IncRef();
  void DecRef();

  int nRef = 0;
  BOOST_DESCRIBE_CLASS(RefObj, (IndexObj), (nRef), (), ())
};

// A handle on a record in a block of memory that somebody else owns.
class DataPtr : public RefObj {
 public:
  void SetDataPtr(void* address);

  void* rawPtr = nullptr;
  BOOST_DESCRIBE_CLASS(DataPtr, (RefObj), (), (), ())
};

}  // namespace client::com::VORN::FastGeneric
