#include "Disk.h"

#include <signal.h>
#include <unistd.h>

namespace {

int momentsLeft = 0;

int reachDisk() {
  if (momentsLeft > 0 && --momentsLeft == 0) raise(SIGKILL);
  return 0;
}

}  // namespace

void dieAtDisk(int moment) { momentsLeft = moment; }

// In the place of the system's, also for the database.
extern "C" int fsync(int) { return reachDisk(); }
extern "C" int fdatasync(int) { return reachDisk(); }
