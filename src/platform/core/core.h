#pragma once

// All that the system is written in; also the precompiled header.

#include "platform/core/objects.h"
#include "platform/core/values.h"
