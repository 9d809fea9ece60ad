#pragma once

#include "platform/core/core.h"

/// The game is written in the platform's words. Nobody else says this.
namespace game {
using namespace platform;
}
