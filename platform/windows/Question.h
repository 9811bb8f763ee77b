#pragma once

class CWnd;

// Brings a question into sight that must be answered before what the user has just chosen. The keys stay where they
// are: what he types next is meant for that, and must not answer the question.
void AskForAnswer(CWnd& question);
