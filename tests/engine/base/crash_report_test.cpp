/*
 * Reports exceptions in several ways and reads them back from memory, from the log and from a
 * file. The reports belong to the whole process, so the fixture clears them around each test and
 * captures the log meanwhile. The tests fix how repeats are merged, how much is kept, and that
 * reporting itself does not fail.
 */
#include "engine/base/crash_report.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "engine/base/log.h"
#include "tests/temporary_directory.h"

namespace engine {
namespace {

struct CrashReportTest : testing::Test {
  // Before as well as after, since other tests in this process may have left reports.
  CrashReportTest() { ClearCrashReports(); }
  ~CrashReportTest() override { ClearCrashReports(); }

  LogCapture log;
};

TEST_F(CrashReportTest, TellsWhatHappenedBefore) {
  TemporaryDirectory directory;
  SetCrashReportFile(directory / "crashes.txt");
  SetCrashReportUser("77");
  SetCrashReportKey("PutPiece", "1");
  SetCrashReportKey("PutPiece", "2");
  // More steps than are kept: the last must be there, but not all 100.
  for (int i = 0; i < 100; ++i) AddBreadcrumb("step " + std::to_string(i));
  ReportException(std::out_of_range("no such cell"));

  ASSERT_EQ(CrashReports().size(), 1u);
  CrashReport report = CrashReports()[0];
  EXPECT_EQ(report.type, "std::out_of_range");
  EXPECT_EQ(report.message, "no such cell");
  EXPECT_EQ(report.userId, "77");
  EXPECT_EQ(report.keys.at("PutPiece"), "2");
  EXPECT_EQ(report.breadcrumbs.back(), "step 99");
  EXPECT_LT(report.breadcrumbs.size(), 100u);
  EXPECT_FALSE(report.stack.empty());  // although it was never thrown
  EXPECT_EQ(std::filesystem::status(directory / "crashes.txt").permissions(), std::filesystem::perms(0600));
  std::string file = ReadFile(directory / "crashes.txt");
  for (const char* part : {"std::out_of_range: no such cell", "PutPiece: 2", "> step 99"})
    EXPECT_NE(file.find(part), std::string::npos) << part;
}

TEST_F(CrashReportTest, AnErrorOnItsWayUpIsOne) {
  try {
    try {
      throw std::runtime_error("once");
    } catch (...) {
      // The same exception object is reported here and again further out after `throw;`, and must
      // count once.
      ReportException(std::current_exception());
      throw;
    }
  } catch (...) {
    ReportException(std::current_exception());
  }
  EXPECT_EQ(CrashReports().at(0).count, 1);
}

TEST_F(CrashReportTest, CountsRepeatsFromAllThreads) {
  TemporaryDirectory directory;
  SetCrashReportFile(directory / "crashes.txt");
  std::vector<std::thread> threads;
  for (int t = 0; t < 4; ++t)
    threads.emplace_back([] {
      // Each call makes a new exception object, so these do count separately: 4 threads times 250
      // give 1000, in one report and one line of the log.
      for (int i = 0; i < 250; ++i) ReportException(std::make_exception_ptr(std::runtime_error("again")));
    });
  for (std::thread& thread : threads) thread.join();
  ASSERT_EQ(CrashReports().size(), 1u);
  EXPECT_EQ(CrashReports()[0].count, 1000);
  EXPECT_EQ(log.Lines(), std::vector<std::string>{"error: std::runtime_error: again"});
  EXPECT_LT(FileSize(directory / "crashes.txt"), 20'000u);

  // Every message differs, so nothing can be merged, and the limit on the number of reports must
  // hold.
  for (int i = 0; i < 1000; ++i) ReportException(std::runtime_error("error " + std::to_string(i)));
  EXPECT_LE(CrashReports().size(), 200u);
}

TEST_F(CrashReportTest, TakesWhateverIsThrown) {
  // An empty pointer leaves no report; the thrown int is the one counted below.
  ReportException(std::exception_ptr());
  ReportException(std::make_exception_ptr(5));
  ASSERT_EQ(CrashReports().size(), 1u);
  EXPECT_EQ(CrashReports()[0].type, "int");
}

TEST_F(CrashReportTest, AFileThatCannotBeWrittenStopsNothing) {
  // Not even root can make a folder in /proc, so the write fails whoever runs the test.
  SetCrashReportFile("/proc/none/crashes.txt");
  ReportException(std::runtime_error("lost?"));
  EXPECT_EQ(CrashReports().size(), 1u);
  EXPECT_TRUE(log.Contains("cannot be written"));
}

TEST(Log, WritesOneLineForEachMessage) {
  LogCapture log;
  LogWarning("two\nlines");
  LogDebug("detail");
  EXPECT_EQ(log.Lines(), (std::vector<std::string>{"warning: two\\nlines", "debug: detail"}));
}

}  // namespace
}  // namespace engine
