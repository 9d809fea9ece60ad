#pragma once

namespace test {

/// Announces logged errors. A test fails if it logs more or fewer errors than announced.
void ExpectErrors(int count);

}  // namespace test
