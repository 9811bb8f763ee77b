#pragma once

class CStockAttr;

// For a price that was calculated: the nearest one that an order may name; of two as near, the lower.
double NearestOnGrid(const CStockAttr& symbol, double price);
