#pragma once

// What tests can set and read in core.

#include <initializer_list>

namespace platform {

namespace Random {
void Script(
    std::initializer_list<double> values);  // the next values, each from 0 on and below 1; then the sequence goes on
}

}  // namespace platform
