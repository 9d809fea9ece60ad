#pragma once

#include "platform/core/values.h"
