/*
 * Checks a store of texts and integers that lives in one JSON file. Setters change the object in
 * memory, Save writes the file, and a second Preferences on the same path shows what really
 * arrived there. Content that cannot be read is reported and copied to a file with ".damaged"
 * added to its name, after which the store goes on working. Crash reports outlast a single
 * Preferences object, so the tests clear them before counting and at their end.
 */
#include "engine/base/preferences.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/base/crash_report.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "tests/damage.h"
#include "tests/temporary_directory.h"

namespace engine {
namespace {

struct PreferencesTest : testing::Test {
  // Has to stand before the path, because members are initialised in the order of their
  // declaration and the path is built from the directory.
  TemporaryDirectory directory;
  std::string file = directory / "preferences.json";
};

TEST_F(PreferencesTest, KeepsValuesOnceSaved) {
  const std::string text = "引用 \"x\"\\\n";
  {
    Preferences preferences(file);
    preferences.SetString("text", text);
    preferences.SetString("empty", "");
    preferences.SetString("digits", "12");
    preferences.SetInt("number", std::numeric_limits<int>::min());
    preferences.SetInt("gone", 1);
    preferences.DeleteKey("gone");
    preferences.DeleteKey("never there");
    preferences.Save();
    // The next Preferences must still find the minimum of int, which shows that neither a setter
    // nor the destructor writes the file.
    preferences.SetInt("number", 5);  // not saved
  }
  Preferences preferences(file);
  EXPECT_EQ(preferences.GetString("text"), text);
  EXPECT_EQ(preferences.GetInt("number"), std::numeric_limits<int>::min());
  EXPECT_TRUE(preferences.HasKey("empty"));
  // An empty text that was stored is a value, so the fallback is not used.
  EXPECT_EQ(preferences.GetString("empty", "missing"), "");
  EXPECT_FALSE(preferences.HasKey("gone"));
  EXPECT_EQ(preferences.GetString("gone", "missing"), "missing");
  EXPECT_EQ(preferences.GetInt("digits", 7), 7);  // it is a text
  EXPECT_EQ(preferences.GetString("number", "none"), "none");

  preferences.DeleteAll();
  preferences.Save();
  EXPECT_FALSE(Preferences(file).HasKey("text"));
}

TEST_F(PreferencesTest, ADamagedFileIsReportedAndKeptAside) {
  LogCapture log;
  Preferences original(file);
  original.SetString("name", "value");
  original.SetInt("number", 12);
  original.Save();
  std::string good = ReadFile(file);
  // In turn: an empty file, one cut in half, JSON that is no object, a member of the wrong kind, a
  // number beyond int, and bytes that are no UTF-8. The last needs its length of 2, since a C
  // string would end at the zero byte.
  for (std::string damaged : {std::string(), good.substr(0, good.size() / 2), std::string("[1]"),
                              std::string("{\"a\":[]}"), std::string("{\"a\":1e99}"), std::string("\xff\x00", 2)}) {
    // The constructor below does the reading and reporting, so earlier reports must be gone for
    // the count to be exactly one.
    ClearCrashReports();
    WriteFile(file, damaged);
    Preferences preferences(file);
    EXPECT_FALSE(preferences.HasKey("name") || preferences.HasKey("a"));
    EXPECT_EQ(CrashReports().size(), 1u) << damaged;
    EXPECT_EQ(ReadFile(file + ".damaged"), damaged);
    preferences.SetInt("number", 1);
    preferences.Save();
    EXPECT_EQ(Preferences(file).GetInt("number"), 1);
  }
  ClearCrashReports();
}

TEST_F(PreferencesTest, WhatWasSavedForGoodOutlivesTheFile) {
  LogCapture log;
  Preferences original(file);
  original.SetInt("paid", 1);
  original.Save();
  const std::string older = ReadFile(file);
  original.SetInt("paid", 2);
  original.SaveForGood();
  // The older file is well formed and says 1, so only a value kept outside this file can reveal
  // that 2 is the newer one.
  for (const std::string& wrong : {older, std::string("garbled"), std::string()}) {
    WriteFile(file, wrong);
    EXPECT_EQ(Preferences(file).GetInt("paid"), 2) << wrong;
  }
  DeleteFile(file);
  Preferences restored(file);
  EXPECT_EQ(restored.GetInt("paid"), 2);
  // The copy kept for good must not win over a later ordinary Save: 3 has to come back, not 2.
  restored.SetInt("paid", 3);
  restored.Save();
  EXPECT_EQ(Preferences(file).GetInt("paid"), 3);
  ClearCrashReports();
}

TEST_F(PreferencesTest, NothingIsLostWithoutAWord) {
  LogCapture log;
  Preferences original(file);
  for (int i = 0; i < 20; ++i) original.SetString("key" + std::to_string(i), std::string(i, 'v'));
  original.SetInt("number", -12);
  original.Save();
  Feed<std::logic_error>(ReadFile(file), [&](const std::string& text) {
    WriteFile(file, text);
    ClearCrashReports();
    Preferences preferences(file);
    // A text is either read without any report or kept unchanged beside the file. Reading it with
    // losses and staying silent is what this rules out.
    ASSERT_TRUE(CrashReports().empty() || ReadFile(file + ".damaged") == text);
    preferences.SetInt("new", 1);
    preferences.Save();
    ASSERT_EQ(Preferences(file).GetInt("new"), 1);
  });
  ClearCrashReports();
}

}  // namespace
}  // namespace engine
