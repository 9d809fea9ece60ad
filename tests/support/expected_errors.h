#pragma once

namespace test {

/// A test fails when errors were logged that it did not announce, or when announced ones did not come.
void ExpectErrors(int count);

}  // namespace test
