#pragma once
#include <boost/describe/class.hpp>

namespace client {

// Whoever shows a pooled model that may be taken back at any time.
class IModelRecovery {
 public:
  virtual ~IModelRecovery() = default;
  virtual void AutoRecovery() = 0;  // gives the model up now
  virtual int GetModelUID() const = 0;
};
BOOST_DESCRIBE_STRUCT(IModelRecovery, (), ())

}  // namespace client
