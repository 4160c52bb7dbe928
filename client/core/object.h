#pragma once
#include <boost/describe.hpp>

#include "client/core/lua/lua.h"
#include "engine/bytes.h"
#include "engine/callback.h"
#include "engine/object.h"

namespace client {

using engine::Bytes;
using engine::New;
using engine::none;
using engine::Object;
using engine::Ref;
using engine::refCast;
using engine::Weak;

template <class Signature>
using Delegate = engine::Callback<Signature>;
template <class Signature>
using DelegateList = engine::CallbackList<Signature>;

}  // namespace client
