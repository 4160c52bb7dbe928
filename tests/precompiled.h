// Precompiled for the tests of the client. They still include what they use.
#pragma once
#include <gmock/gmock.h>

#include "client/precompiled.h"
#include "tests/client_fixture.h"
