#include "Processes.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <sstream>

#include "Error.h"
#include "Waiting.h"

Process::Process(const std::vector<std::string>& command, const std::string& outputFile) : file(outputFile) {
  std::vector<char*> arguments;
  for (const std::string& word : command) arguments.push_back(const_cast<char*>(word.c_str()));
  arguments.push_back(nullptr);
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, outputFile.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
  posix_spawn_file_actions_adddup2(&files, STDOUT_FILENO, STDERR_FILENO);
  const int error = posix_spawnp(&id, arguments[0], &files, nullptr, arguments.data(), environ);
  posix_spawn_file_actions_destroy(&files);
  check(error == 0, command[0] + " cannot be started");
}

Process::~Process() {
  if (!isRunning()) return;
  signal(SIGKILL);
  wait();
}

void Process::signal(int number) const { kill(id, number); }

int Process::wait() {
  if (!hasEnded) TEMP_FAILURE_RETRY(waitpid(id, &status, 0));
  hasEnded = true;
  return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

std::string Process::output() const {
  std::ostringstream content;
  content << std::ifstream(file).rdbuf();
  return content.str();
}

bool Process::waitToHear(const std::string& text) {
  const auto isHeard = [&] { return output().find(text) != std::string::npos; };
  waitFor([&] { return isHeard() || !isRunning(); });
  return isHeard();
}

bool Process::isRunning() {
  if (!hasEnded) hasEnded = waitpid(id, &status, WNOHANG) == id;
  return !hasEnded;
}

std::string ownProgram() { return "/proc/" + std::to_string(getpid()) + "/exe"; }  // also once it was built anew
