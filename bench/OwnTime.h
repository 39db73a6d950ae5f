// The processor time that the main thread has used, in seconds, without what it spent in the graphics driver. Other
// programs on the machine don't count, and neither does a driver that draws in software.
#pragma once

double OwnTime();

// The time that all threads have used, including the driver's and those of the client's own server.
double ProcessorTime();
