#pragma once

/// The tests of this room never wait for the disk. Instead, a process can be killed at a moment at which it would: what
/// it has written since the last one is there then, and no clock decides what that is. Moments count from 1.
void dieAtDisk(int moment);
