find_package(GTest REQUIRED)
find_package(Qt6 6.8 REQUIRED COMPONENTS Test QuickTest)
include(GoogleTest)

# A message that names a document, such as that of a broken binding, fails the test that prints it. A test that expects
# one says so with ignoreWarning, and then it is not printed.
set(KEST_QML_WARNING "[.](qml|js):")

# Qt Test names each test's folders in two macros, which nothing here reads and which would differ from set to user.
get_target_property(macros Qt6::Test INTERFACE_COMPILE_DEFINITIONS)
list(FILTER macros EXCLUDE REGEX "QT_TESTCASE_")
set_target_properties(Qt6::Test PROPERTIES INTERFACE_COMPILE_DEFINITIONS "${macros}")

# Reading Qt's and GoogleTest's headers is most of what compiling a test costs, so all tests share two precompiled sets.
# They are programs because a set only fits what is compiled with the same options.
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/precompiled.cpp CONTENT "int main() {}\n")
foreach(name plain_test_headers qt_test_headers)
  add_executable(${name} EXCLUDE_FROM_ALL ${CMAKE_BINARY_DIR}/precompiled.cpp)
  set_target_properties(${name} PROPERTIES AUTOMOC OFF AUTOUIC OFF)
  target_link_libraries(${name} PRIVATE GTest::gtest Threads::Threads)
  target_compile_options(${name} PRIVATE -O0)
  target_precompile_headers(${name} PRIVATE <gtest/gtest.h> <filesystem> <fstream> <random> <thread>)
endforeach()
target_link_libraries(qt_test_headers PRIVATE Qt6::Quick Qt6::Network Qt6::Test)
target_compile_definitions(qt_test_headers PRIVATE QT_NO_KEYWORDS QT_NO_CAST_TO_ASCII)
target_precompile_headers(qt_test_headers PRIVATE <QtCore> <QtGui> <QtNetwork> <QtQuick> <QtTest>)

# kest_test(name LIBRARIES... [SERIAL Suite.Test...]): one test program from the sources of the calling folder.
# Tests that judge real time are named after SERIAL. Nothing runs beside them, so keep them few and short.
function(kest_test name)
  cmake_parse_arguments(PARSE_ARGV 1 arg "" "" SERIAL)
  file(GLOB sources CONFIGURE_DEPENDS *.cpp *.h)
  add_executable(${name} ${sources})
  target_compile_options(${name} PRIVATE -O0)
  target_link_libraries(${name} PRIVATE kest_warnings GTest::gtest ${arg_UNPARSED_ARGUMENTS})
  target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR}/tests/support)
  if("kest_app" IN_LIST ARGN)
    target_link_libraries(${name} PRIVATE Qt6::Test)
    target_precompile_headers(${name} REUSE_FROM qt_test_headers)
  else()
    set_target_properties(${name} PROPERTIES AUTOMOC OFF AUTOUIC OFF)
    target_link_libraries(${name} PRIVATE GTest::gtest_main)
    target_precompile_headers(${name} REUSE_FROM plain_test_headers)
  endif()
  list(JOIN arg_SERIAL ":" serial)
  set(others "")
  if(serial)
    set(others TEST_FILTER "*-${serial}")
    gtest_discover_tests(${name} DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60 TEST_FILTER "${serial}"
      PROPERTIES RUN_SERIAL TRUE FAIL_REGULAR_EXPRESSION "${KEST_QML_WARNING}"
      ENVIRONMENT "QT_QPA_PLATFORM=offscreen;LC_ALL=C.UTF-8")
  endif()
  gtest_discover_tests(${name} DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60 ${others}
    PROPERTIES FAIL_REGULAR_EXPRESSION "${KEST_QML_WARNING}"
      ENVIRONMENT "QT_QPA_PLATFORM=offscreen;LC_ALL=C.UTF-8")
endfunction()
