# Runs after a test program was linked, and writes one ctest test for each of its suites. The
# program does not start once for each single test, because loading all of src/ takes longer than most tests.
execute_process(COMMAND ${PROGRAM} --gtest_list_tests OUTPUT_VARIABLE listed COMMAND_ERROR_IS_FATAL ANY)
string(REGEX MATCHALL "(^|\n)[^ \n]+\\." suites "${listed}")
set(tests "")
foreach(suite ${suites})
  string(REGEX REPLACE "\n|\\.$" "" suite ${suite})
  string(APPEND tests "add_test([[${FOLDER}/${suite}]] [[${PROGRAM}]] [[--gtest_filter=${suite}.*]] --gtest_brief)\n"
    "set_tests_properties([[${FOLDER}/${suite}]] PROPERTIES TIMEOUT 300)\n")
endforeach()
file(WRITE ${PROGRAM}.cmake "${tests}")
