#pragma once

// The basic types that all code uses. This is also the precompiled header.

#include "platform/core/objects.h"
#include "platform/core/values.h"
