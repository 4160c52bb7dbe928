/*
 * Brings the engine's object, reference, byte and callback types into the client namespace, so
 * that client classes can use them without the engine prefix.
 */
#pragma once
#include <boost/describe.hpp>

#include "client/core/lua/lua.h"
#include "engine/base/bytes.h"
#include "engine/base/callback.h"
#include "engine/base/object.h"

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
