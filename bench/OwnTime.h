// The processor time that the main thread has had, in seconds, less what it has spent in the graphics driver. Other
// programs on the machine don't count, and neither does a driver that draws in software.
#pragma once

double OwnTime();

// That of all threads, the driver's and an own server's among them.
double ProcessorTime();
