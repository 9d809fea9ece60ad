#pragma once

#include "net/downloads/client_settings_step.h"  // moved
