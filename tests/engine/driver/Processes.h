#pragma once

#include <sys/types.h>

#include <string>
#include <vector>

/// Another program that a test starts. It ends with this object.
class Process {
 public:
  /// What it writes goes into the file.
  Process(const std::vector<std::string>& command, const std::string& outputFile);
  ~Process();
  Process(const Process&) = delete;

  void signal(int number) const;
  /// Waits until it has ended, and answers its exit status; -1 when it was killed.
  int wait();
  /// What it has written so far.
  std::string output() const;
  /// Waits until it has written so. False when it ended without.
  bool waitToHear(const std::string& text);

 private:
  bool isRunning();
  const std::string file;
  pid_t id;
  int status = 0;
  bool hasEnded = false;
};

/// This test program, which also holds the program that is tested.
std::string ownProgram();
