#pragma once

#include "platform/core/core.h"

/// Makes the names of the platform available in the game. No other file needs this directive.
namespace game {
using namespace platform;
}
