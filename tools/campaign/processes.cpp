/*
 * Runs the work for seeds 1 to N in forked children, at most four at a time, and gathers the bytes
 * that each writes into its own pipe. Children are started ahead but collected strictly in the
 * order of their seeds, so the first result belongs to seed 1. A child whose work throws or whose
 * bytes are not all written ends with a status other than 0, which finish turns into an exception.
 */
#include "tools/campaign/processes.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <stdexcept>

namespace campaign {

namespace {

constexpr size_t atOnce = 4;

struct Process {
  pid_t id;
  int report;
};

Process start(int seed, const std::function<std::string(int seed)>& work) {
  std::array<int, 2> ends;
  if (pipe(ends.data()) != 0) throw std::runtime_error("no pipe");
  const pid_t id = fork();
  if (id < 0) throw std::runtime_error("no process");
  if (id > 0) {
    // Were this end left open here, the read in finish would never come to the end of the pipe.
    close(ends[1]);
    return {id, ends[0]};
  }
  close(ends[0]);
  int status = 1;
  try {
    const std::string found = work(seed);
    size_t written = 0;
    // A write may take only a part; an error gives -1, which ends the loop and must not be added
    // to the count.
    for (ssize_t part = 1; part > 0 && written < found.size(); written += std::max<ssize_t>(part, 0))
      part = write(ends[1], found.data() + written, found.size() - written);
    status = written < found.size();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "seed %d: %s\n", seed, error.what());
  }
  _exit(status);
}

std::string finish(const Process& process) {
  std::string found;
  std::array<char, 4096> part;
  // Reads to the end before it waits: a child with more to tell than the pipe holds would
  // otherwise never exit.
  for (ssize_t size; (size = read(process.report, part.data(), part.size())) > 0;) found.append(part.data(), size);
  close(process.report);
  int status = 0;
  if (waitpid(process.id, &status, 0) != process.id || status != 0) throw std::runtime_error("a process failed");
  return found;
}

}  // namespace

std::vector<std::string> inProcesses(int seeds, const std::function<std::string(int seed)>& work) {
  std::vector<Process> processes;
  std::vector<std::string> found;
  while (found.size() < static_cast<size_t>(seeds)) {
    // With eight seeds it starts 1 to 4, finishes 1, then starts 5.
    if (processes.size() < static_cast<size_t>(seeds) && processes.size() - found.size() < atOnce)
      processes.push_back(start(static_cast<int>(processes.size()) + 1, work));
    else
      found.push_back(finish(processes[found.size()]));
  }
  return found;
}

}  // namespace campaign
