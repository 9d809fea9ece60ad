#pragma once

// Includes everything about the computer that the game runs on.

#include "platform/machine/application.h"
#include "platform/machine/cursor.h"
#include "platform/machine/files.h"
#include "platform/machine/input.h"
#include "platform/machine/preferences.h"
#include "platform/machine/quality.h"
#include "platform/machine/screen.h"
#include "platform/machine/system_info.h"
#include "platform/machine/web.h"
