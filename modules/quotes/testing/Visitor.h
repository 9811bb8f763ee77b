#pragma once

class CEmbeddedServices;

// Opens both channels of the quote module for a test that has no login of its own.
bool ConnectAsVisitor(CEmbeddedServices& services);
